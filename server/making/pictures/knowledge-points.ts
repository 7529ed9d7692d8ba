import { clip, firstCharacters } from '@/lib/text';
import { refuse } from '../../refusal';
import { toldOf } from '../answers/answers';
import { type Answer, type Known, tellerOf, untold } from '../answers/known';
import { topicIn } from '../answers/topic';
import { fitting, pointsOf, sentencesIn } from '../points';
import type { Line } from '../study/lines';
import { type Part, partsOf } from '../study/parts';
import { sentencesOf } from '../study/sentences';
import { type Study, study } from '../study/study';

/** What stands on one card of a picture. */
export type Point = { heading: string; words: string };
export type Picture = { title: string; points: Point[]; sources: string[] };

const MISTAKES = /误会|误区|错误|陷阱|误解|谣言/;
const MOST_POINTS = 6;
const MOST_SENTENCES = 4;
const LONGEST_TITLE = 60;
const LONGEST_HEADING = 40;
const LONGEST_WORDS = 90;
/** A heading says nothing of what it heads. */
const WHOLE_SENTENCE = /[。！？.]$/;
/** "管制的期限：三个月以上" */
const LABELLED = /：./;

const UNTOLD = '你的资料里还没有讲到';

const COMPARED = /^(.{2,}?)[和与跟、](.{2,}?)的?(?:区别|异同|比较|对比|不同|联系)$/;

/** What the learner's own texts say of each part of a prompt, or in the document or section that it names. */
export function pictureOf(wish: string, known: Known[]): Picture {
  const prompt = topicIn(wish) || wish;
  const [, ...compared] = COMPARED.exec(prompt) ?? [];
  if (compared.length) {
    return ofParts(prompt, compared, known) ?? refuse(404, untold(clip(prompt, 20, '…')));
  }
  const [title = prompt, ...asked] = prompt
    .split(/[，。、；：？！,;:?!\n]+/)
    .flatMap((part) => part.trim() || []);
  const inParts = asked.length ? ofParts(title, asked, known) : undefined;
  return (
    inParts ??
    ofSections(prompt, known) ??
    ofSentences(title, known) ??
    refuse(404, untold(clip(title, 20, '…')))
  );
}

/** The document or the section that the prompt names, as far as it says several things. */
function ofSections(prompt: string, known: Known[]): Picture | undefined {
  const tells = tellerOf(prompt);
  const named = known
    .flatMap(({ title: source, text }) => {
      const told = study([text]);
      const within = [...told.headings].map(({ text, below }) => ({ title: text, lines: below }));
      // "唯物辩证法的三大规律" are those of one document.
      const isNamed = (title: string) => tells(title) || (!tells(source) && tells(`${source}\n${title}`));
      return [{ title: source, lines: told.lines }, ...within]
        .filter(({ title }) => isNamed(title))
        .map((found) => ({ ...found, source, told }));
    })
    .sort((one, other) => one.title.length - other.title.length);
  for (const { title, lines, source, told } of named) {
    // What is wrong would stand on a card of its own.
    const parts = partsOf(lines, told).filter(({ heading }) => !heading || !MISTAKES.test(heading.text));
    const [only] = parts;
    const points =
      only && parts.length === 1
        ? pointsIn(only.lines, told)
        : parts.flatMap((part) => firstPointIn(part, told));
    if (points.length > 1)
      return {
        title: firstCharacters(title, LONGEST_TITLE),
        points: points.slice(0, MOST_POINTS),
        sources: [source],
      };
  }
}

/** What lines list, below what their subject is, or else say, each as a card without a heading. */
function pointsIn(lines: Line[], known: Study, most = MOST_POINTS): Point[] {
  // What an item goes on to say is no item itself.
  const listed = lines
    .filter(({ isItem }) => isItem)
    .flatMap((line) => sentencesOf(sentencesIn([line], known)[0]?.text ?? '')[0] ?? []);
  const told = fitting(pointsOf(lines, known, most));
  const meanings = told.filter(({ text, meaning }) => meaning && !listed.includes(text));
  const shown =
    listed.length > 1 ? [...meanings.map(({ text }) => text), ...listed] : told.map(({ text }) => text);
  return shown.map((words) => ({ heading: '', words: clip(words, LONGEST_WORDS, '…') }));
}

const firstPointIn = ({ heading, lines }: Part, known: Study): Point[] =>
  pointsIn(heading ? lines : [], known, 1)
    .slice(0, 1)
    .map(({ words }) => ({ heading: heading?.text ?? '', words }));

const pictureFrom = (title: string, points: Point[], told: Answer[]): Picture => ({
  title: firstCharacters(title, LONGEST_TITLE),
  points,
  sources: [...new Set(told.map((one) => one.title))],
});
const quoted = ({ sentence }: Answer) => clip(sentence.replace(/[*`]+/g, ''), LONGEST_WORDS, '…');

/** The parts that the prompt names, where the learner's texts know most of them. */
function ofParts(title: string, asked: string[], known: Known[]): Picture | undefined {
  const told: Answer[] = [];
  const shown = asked.slice(0, MOST_POINTS);
  if (asked.length > MOST_POINTS) shown[MOST_POINTS - 1] = asked.slice(MOST_POINTS - 1).join('、');
  const points = shown.map((part) => {
    const all = toldOf(topicIn(part), known).filter(
      (one) => !told.some(({ sentence }) => sentence === one.sentence),
    );
    const found =
      all.find(({ sentence }) => WHOLE_SENTENCE.test(sentence)) ??
      all.find(({ sentence }) => LABELLED.test(sentence));
    if (found) told.push(found);
    return { heading: clip(part, LONGEST_HEADING, '…'), words: found ? quoted(found) : UNTOLD };
  });
  return 2 * told.length > points.length ? pictureFrom(title, points, told) : undefined;
}

/** One sentence makes no picture. */
function ofSentences(title: string, known: Known[]): Picture | undefined {
  const told = toldOf(title, known)
    .filter(({ sentence }) => WHOLE_SENTENCE.test(sentence))
    .slice(0, MOST_SENTENCES);
  const points = told.map((one) => ({ heading: '', words: quoted(one) }));
  if (told.length === 1) refuse(404, `资料里讲到「${clip(title, 20, '…')}」的只有一句话，画不成一张图`);
  return told.length ? pictureFrom(title, points, told) : undefined;
}
