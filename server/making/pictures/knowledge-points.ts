/*
 * Chooses the words of a picture from the learner's texts: a title, cards of lines with levels,
 * and the sources. pictureOf splits the prompt and tries several ways in turn, from the parts that
 * it names, through a section of that name, to single sentences; the first that yields a picture
 * wins, and if none does, the request is refused. Whether the result fits is for the caller's
 * hasRoom to say. A section that doesn't fit is first thinned out below each heading, and only
 * then are whole cards dropped from the end.
 */
import { clip, firstCharacters } from '@/lib/text';
import { refuse } from '../../refusal';
import { toldOf } from '../answers/answers';
import { type Answer, type Known, tellerOf, untold } from '../answers/known';
import { topicIn } from '../answers/topic';
import { truthsIn } from '../paper/taught';
import { cut, isLead, rankedIn, sentencesIn, toldBy, withNumber } from '../points';
import { nameOf } from '../study/headings';
import { allOf, headingsOver, type Line } from '../study/lines';
import { partsOf, titleOf } from '../study/parts';
import { type Study, study } from '../study/study';

/** A line of a card: how deep it stands there, and whether it heads what comes next. */
export type Told = { text: string; level: number; isHeading?: boolean };
export type Picture = { title: string; cards: Told[][]; sources: string[]; isBrief?: boolean };
type HasRoom = (picture: Picture) => boolean;

/**
 * Holds for the parts of a prompt and also for the points below one heading in a shortened
 * section.
 */
const MOST_POINTS = 6;
/** More things share one, which goes on from column to column. */
const MOST_CARDS = 12;
const LONGEST_TITLE = 60;
/**
 * A longer line is shown as plain text even if others stand below it.
 */
const LONGEST_HEADING = 40;
const LONGEST_WORDS = 90;
/** "管制的期限：三个月以上", and no ratio like "互补作用 9:7" */
const LABELLED = /^([^，。：:]{1,14})(?!(?<=\d).\d)[：:]\s*(?=.)/;

const UNTOLD = '你的资料里还没有讲到';

/**
 * Both sides need two characters or more, and a "的" before the last word belongs to neither:
 * "正当防卫和紧急避险的区别" gives "正当防卫" and "紧急避险".
 */
const COMPARED = /^(.{2,}?)[和与跟、](.{2,}?)的?(?:区别|异同|比较|对比|不同|联系)$/;

/** All that the learner's own texts say of a prompt, or as much of it as there is room for. */
export function pictureOf(wish: string, texts: Known[], hasRoom: HasRoom = () => true): Picture {
  const known = texts.map((one) => ({ ...one, text: truthsIn([one.text]).join('\n') }));
  const prompt = nameOf(topicIn(wish) || wish);
  const [, ...compared] = COMPARED.exec(prompt) ?? [];
  const parts = prompt.split(/[，。、；：？！,;:?!\n]+/).flatMap((part) => part.trim() || []);
  // "光合作用：光反应，暗反应" is titled by its first part and asks for the other two. In "左心衰、右心衰" the first
  // part is as much asked for as the second, so the whole prompt is the title.
  const [title = prompt, ...asked] = compared.length
    ? [prompt, ...compared]
    : prompt.startsWith(`${parts[0]}、`)
      ? [prompt, ...parts]
      : parts;
  // The order matters: a comparison skips sections and sentences, which would not set its sides
  // apart. Splitting at "和" comes last, since a name may contain that character.
  let picture =
    (asked.length ? ofParts(title, asked, known) : undefined) ??
    (compared.length ? undefined : (ofSections(prompt, known, hasRoom) ?? ofSentences(title, known))) ??
    ofParts(prompt, prompt.split(/(?<=..)[和与跟及](?=..)/), known);
  if (!picture) return refuse(404, untold(clip(title, 20, '…')));
  // slice drops the fraction, so at least one card goes each time: 12 leave 10, and 2 leave 1. The
  // last card stays even if it has no room.
  while (picture.cards.length > 1 && !hasRoom(picture))
    picture = { ...picture, cards: picture.cards.slice(0, 0.9 * picture.cards.length), isBrief: true };
  return picture;
}

/** "影响需求的因素" over some lines, also where other headings are marked. */
const isName = (line: Line) => isLead(line) && !/[，。；]|[：:]./.test(line.text);

/** The document or the section that the prompt names, as far as it says several things. */
function ofSections(prompt: string, known: Known[], hasRoom: HasRoom): Picture | undefined {
  const tells = tellerOf(prompt);
  const named = known
    .flatMap(({ title: source, text }) => {
      const told = study([text]);
      const own = told.title
        ? [{ title: told.title.text, number: told.title.number, over: source, lines: told.lines }]
        : [];
      const lines = allOf(told.lines);
      const heads = lines.filter((line) => told.headings.has(line) || isName(line));
      const within = heads.map((line) => ({
        title: line.text,
        number: line.number,
        over: [source, ...headingsOver(line).map(({ text }) => text)].join('\n'),
        lines: line.below,
      }));
      // "遗忘的原因" stand under "原因", below "遗忘".
      const isNamed = ({ title, number, over }: (typeof within)[number]) =>
        title === prompt || tells(number + title) || (!tells(over) && tells(`${over}\n${title}`));
      // "有下列情形之一的，婚姻无效：" says of what its list tells, where nothing else does.
      const naming = lines.filter((line) => tells(titleOf(line)));
      // Only a line that is the sole one to name the topic counts, and only if it leads to a list
      // and isn't among the headings already.
      const [only] =
        naming.length === 1 ? naming.filter((line) => isLead(line) && !heads.includes(line)) : [];
      // With the prompt as its title, this passes isNamed below without a further test.
      const alone = only ? [{ title: prompt, number: '', over: '', lines: [only] }] : [];
      return [{ title: source, number: '', over: '', lines: told.lines }, ...own, ...within, ...alone]
        .filter(isNamed)
        .map((found) => ({ ...found, source, told }));
    })
    .sort((one, other) => one.title.length - other.title.length);
  // Shorter titles come first, as they say least beyond the prompt: "光合作用" goes before "光合作用讲义".
  for (const { title, lines, source, told } of named) {
    const picture = { title: firstCharacters(nameOf(title), LONGEST_TITLE), sources: [source] };
    const cards = cardsIn(lines, told, (lines) => allIn(lines, told));
    // Headings don't count here. A section with a single line to tell is passed over for the next
    // one that fits the prompt.
    if (cards.flat().filter(({ isHeading }) => !isHeading).length < 2) continue;
    return hasRoom({ ...picture, cards }) ? { ...picture, cards } : briefly(picture, lines, told, hasRoom);
  }
}

/** The headings with the weightiest points below each, as many as there is room for. */
function briefly(picture: Omit<Picture, 'cards'>, lines: Line[], known: Study, hasRoom: HasRoom): Picture {
  // Ranked once over the whole section, so the order stays the same while fewer and fewer points
  // are let through.
  const order = new Map(rankedIn(lines, known).map(({ text }, at) => [text, at]));
  for (let most = MOST_POINTS; ; most--) {
    const cards = cardsIn(lines, known, (lines) => rankedBelow(lines, known, order, most));
    const shown = { ...picture, cards, isBrief: true };
    // At one point for each heading this ends, room or not; pictureOf then drops cards.
    if (most === 1 || hasRoom(shown)) return shown;
  }
}

/** A card for each part of a topic, or for each thing that it tells. */
function cardsIn(lines: Line[], known: Study, toldIn: (lines: Line[]) => Told[]): Told[][] {
  const parts = partsOf(lines, known)
    .map(({ heading, lines }) => toldIn(heading ? [heading] : lines))
    .filter(([first]) => first);
  const [all = []] = parts;
  const tops = all.flatMap(({ level }, at) => (level ? [] : at));
  // Only an undivided topic of 2 to 12 top lines is split further, into a card for each; otherwise
  // the parts are the cards.
  if (parts.length > 1 || tops.length < 2 || tops.length > MOST_CARDS) return parts;
  const labelled = all.map(({ text }) => LABELLED.exec(text) ?? []);
  // One line without a label is enough to keep all lines whole. If each has one, "消退说：痕迹逐渐减弱。"
  // becomes the heading "消退说" with the rest below it.
  return labelled.every(([label]) => label)
    ? labelled.map(([label = '', name = ''], at) => [
        headed(name, 0),
        { ...all[at], text: all[at]?.text.slice(label.length) ?? '', level: 1 },
      ])
    : tops.map((from, place) => all.slice(from, tops[place + 1]));
}

const headed = (text: string, level: number): Told => ({
  text: text.replace(/[：:]$/, ''),
  level,
  isHeading: true,
});

/**
 * Goes down through all levels, each one deeper than the line above it. A heading with nothing
 * below it is left out.
 */
const allIn = (lines: Line[], known: Study, level = 0): Told[] =>
  lines
    .flatMap((line) => (!known.headings.has(line) ? toldBy(line) : line.below.length ? line : []))
    .flatMap((line) => [
      line.below.length && line.text.length <= LONGEST_HEADING
        ? headed(line.text, level)
        : { text: withNumber(line), level },
      ...allIn(line.below, known, level + 1),
    ]);

/** The weightiest of what stands under each heading. */
const rankedBelow = (
  lines: Line[],
  known: Study,
  order: Map<string, number>,
  most: number,
  level = 0,
): Told[] =>
  partsOf(lines, known).flatMap(({ heading, lines }) => {
    if (heading) return [headed(heading.text, level), ...rankedBelow(lines, known, order, most, level + 1)];
    // A sentence that the ranking doesn't hold comes after all that it does.
    const placeOf = (text: string) => order.get(text) ?? order.size;
    const said = sentencesIn(lines, known).map(({ text }) => text);
    const shown = said.toSorted((one, other) => placeOf(one) - placeOf(other)).slice(0, most);
    // Filtering the unsorted list puts the chosen sentences back into reading order: with ranks 5,
    // 0 and 2 and room for two, the second and third are shown in that order.
    return said
      .filter((text) => shown.includes(text))
      .map((text) => ({ text: clip(cut(text), LONGEST_WORDS, '…'), level }));
  });

const pictureFrom = (title: string, cards: Told[][], told: Answer[]): Picture => ({
  title: firstCharacters(title, LONGEST_TITLE),
  cards,
  sources: [...new Set(told.map((one) => one.title))],
});
const quoted = (sentence: string) => clip(sentence.replace(/[*`]+/g, ''), LONGEST_WORDS, '…');

/** The parts that the prompt names, where the learner's texts know most of them. */
function ofParts(title: string, asked: string[], known: Known[]): Picture | undefined {
  const told: Answer[] = [];
  const shown = asked.slice(0, MOST_POINTS);
  // What goes beyond six parts shares the sixth card: of eight parts, the last three are joined
  // there, so none is silently lost.
  if (asked.length > MOST_POINTS) shown[MOST_POINTS - 1] = asked.slice(MOST_POINTS - 1).join('、');
  const toldAlso = (part: string) =>
    toldOf(topicIn(part), known).filter((one) => !told.some(({ sentence }) => sentence === one.sentence));
  /** "不完全显性" names no "完全显性". */
  const isNamed = (name: string, sentence: string) =>
    shown
      .filter((other) => other !== name && other.includes(name))
      .reduce((left, other) => left.replaceAll(other, ''), sentence)
      .includes(topicIn(name));
  const namedIn = ({ sentence }: Answer) => shown.filter((part) => isNamed(part, sentence));
  const cards = shown.map((part) => {
    const all = toldAlso(part);
    // A sentence that names no other part is preferred, even if it comes later; the first one
    // found serves only where each names another part. As told sentences are excluded, no two
    // cards show the same one.
    const found = all.find((one) => namedIn(one).every((name) => name === part)) ?? all[0];
    if (found) told.push(found);
    return [
      headed(clip(part, LONGEST_HEADING - 1, '…'), 0),
      { text: found ? quoted(found.sentence) : UNTOLD, level: 1 },
    ];
  });
  // More than half of the cards need a sentence: two of three will do, one of two won't.
  if (2 * told.length <= cards.length) return;
  // "腊梅和梅花不是一科" tells of no side alone.
  const [first = ''] = shown;
  const ofAll = toldAlso(first).find((one) => namedIn(one).length === shown.length);
  const last = ofAll ? [[{ text: quoted(ofAll.sentence), level: 0 }]] : [];
  return pictureFrom(title, [...cards, ...last], ofAll ? [...told, ofAll] : told);
}

/** What texts tell of it; where they don't, cards and questions may. One sentence makes no picture. */
function ofSentences(title: string, known: Known[]): Picture | undefined {
  const written = toldOf(
    title,
    known.filter(({ asked }) => !asked),
  );
  const all = written.length ? written : toldOf(title, known);
  // Sentences with the same whole text count once, which matters for the check below: a sentence
  // found twice is still a single one.
  const told = [...new Map(all.map((one) => [one.whole, one])).values()].slice(0, MOST_CARDS);
  // The title stands above the cards already, so it is taken off where it opens a line.
  const head = `${title}：`;
  const cards = told.map(({ whole }) => [
    { text: quoted(whole.startsWith(head) ? whole.slice(head.length) : whole), level: 0 },
  ]);
  // The refusal throws, so the ways that pictureOf would try next are not reached. With no
  // sentence at all, they are.
  if (told.length === 1) refuse(404, `资料里讲到「${clip(title, 20, '…')}」的只有一句话，画不成一张图`);
  return told.length ? pictureFrom(title, cards, told) : undefined;
}
