import { clip, firstCharacters } from '@/lib/text';
import { refuse } from '../refusal';
import { inCommon, type Known, pairsIn, sentencesOn, untold } from './known';
import { fitting, itemsIn, pointsOf, readIfPossible } from './points';
import { allIn, type Branch, contentsOf, nameOf, sectionsOf, telling } from './study/sections';

/** What stands on one card of a picture. */
export type Point = { heading: string; words: string };
export type Picture = { title: string; points: Point[]; sources: string[] };

const MOST_POINTS = 6;
const LONGEST_TITLE = 60;
const LONGEST_HEADING = 40;
const LONGEST_WORDS = 90;
/** A heading says nothing of what it heads. */
const WHOLE_SENTENCE = /[。！？.]$/;

const UNTOLD = '你的资料里还没有讲到';

/** How one asks for a picture, around what it is to show: "画一张间隔复习的图" */
const WISH =
  /^(?:请|帮我|给我)*(?:[画做]|生成|制作|整理)(?:成?一?[张幅个份])?(?:关于)?|(?:的|画?成一?[张幅])(?:知识|示意|结构)?(?:图片?|图解|卡片)$/g;
const COMPARED = /^(.{2,}?)[和与跟、](.{2,}?)的?(?:区别|异同|比较|对比|不同|联系)$/;

/** What the learner's own texts say of each part of a prompt, or in the document or section that it names. */
export function pictureOf(wish: string, known: Known[]): Picture {
  const prompt =
    wish
      .trim()
      .replace(WISH, '')
      .replace(/^把?《(.+)》$/, '$1') || wish;
  const [, ...compared] = COMPARED.exec(prompt) ?? [];
  if (compared.length) {
    const asked = compared.map((part) => `什么是${part}`);
    const picture = ofParts(prompt, asked, known) ?? refuse(404, untold(clip(prompt, 20, '…')));
    return {
      ...picture,
      points: picture.points.map((point, place) => ({ ...point, heading: compared[place] ?? '' })),
    };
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

/** So much of a title stands in a prompt that means it. */
const NAMED = 0.75;

/** What a document says part by part, or one of its sections, whichever the prompt names best. */
function ofSections(prompt: string, known: Known[]): Picture | undefined {
  const asked = pairsIn(prompt);
  const named = known
    .flatMap(({ title: source, text }) => {
      // What is wrong would stand on a card of its own.
      const parts = contentsOf(telling(sectionsOf([text])).filter(({ isMistaken }) => !isMistaken));
      const within = parts
        .flatMap(allIn)
        .map((part) => ({ title: nameOf(part.title), parts: part.below.length > 1 ? part.below : [part] }));
      return [{ title: source, parts }, ...within].map((found) => ({ ...found, source }));
    })
    .map((found) => ({ ...found, shared: inCommon(found.title, asked) }))
    .filter(({ title, shared }) => shared && shared >= NAMED * pairsIn(title).size)
    .sort((one, other) => other.shared - one.shared);
  for (const { title, parts, source } of named) {
    const [only] = parts;
    const points = only && parts.length === 1 ? pointsIn(only) : parts.flatMap(firstPointIn);
    if (points.length > 1)
      return {
        title: firstCharacters(title, LONGEST_TITLE),
        points: points.slice(0, MOST_POINTS),
        sources: [source],
      };
  }
}

/** What a section lists, below what its subject is, or else says, each as a card without a heading. */
function pointsIn(part: Branch, most = MOST_POINTS): Point[] {
  const text = allIn(part)
    .map(({ section }) => section.text)
    .join('\n\n');
  const known = readIfPossible([text]);
  if (!known) return [];
  // What a line leads to belongs to that line, and not to the whole.
  const [section] = known.sections;
  const listed = section ? itemsIn(section) : [];
  const told = fitting(pointsOf(known.sections, known, most));
  const meanings = told.filter(({ text, meaning }) => meaning && !listed.includes(text));
  const shown =
    listed.length > 1 ? [...meanings.map(({ text }) => text), ...listed] : told.map(({ text }) => text);
  return shown.map((words) => ({ heading: '', words }));
}

function firstPointIn(part: Branch): Point[] {
  const heading = part.section.isOpening ? '' : nameOf(part.title);
  return heading
    ? pointsIn(part, 1)
        .slice(0, 1)
        .map(({ words }) => ({ heading, words }))
    : [];
}

/** Takes sentences out of the learner's texts, each once, and knows where they stood. */
function tellerOf(known: Known[]) {
  const told = new Map<string, string>();
  return {
    tell(about: string) {
      const found = sentencesOn(about, known).find(
        ({ sentence }) => !told.has(sentence) && WHOLE_SENTENCE.test(sentence),
      );
      if (!found) return;
      told.set(found.sentence, found.title);
      return clip(found.sentence.replace(/[*`]+/g, ''), LONGEST_WORDS, '…');
    },
    sources: () => [...new Set(told.values())],
  };
}

/** The parts that the prompt names, where the learner's texts know most of them. */
function ofParts(title: string, asked: string[], known: Known[]): Picture | undefined {
  const { tell, sources } = tellerOf(known);
  const shown = asked.slice(0, MOST_POINTS);
  if (asked.length > MOST_POINTS) shown[MOST_POINTS - 1] = asked.slice(MOST_POINTS - 1).join('、');
  const points = shown.map((part) => ({
    heading: clip(part, LONGEST_HEADING, '…'),
    words: tell(part) ?? UNTOLD,
  }));
  const isKnown = 2 * points.filter(({ words }) => words !== UNTOLD).length > points.length;
  return isKnown ? { title: firstCharacters(title, LONGEST_TITLE), points, sources: sources() } : undefined;
}

function ofSentences(title: string, known: Known[]): Picture | undefined {
  const { tell, sources } = tellerOf(known);
  const points = Array.from({ length: 4 }, () => tell(title)).flatMap((words) =>
    words ? { heading: '', words } : [],
  );
  return points.length
    ? { title: firstCharacters(title, LONGEST_TITLE), points, sources: sources() }
    : undefined;
}
