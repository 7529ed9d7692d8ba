import { refuse } from '../refusal';
import { allIn, type Branch, contentsOf, nameOf, type Section } from './study/sections';
import { lengthOf, passagesOf, sentencesOf } from './study/sentences';
import { isList } from './study/statements';
import { type Fact, study } from './study/study';
import { NUMBER } from './study/terms';

type Point = { term?: string; text: string };

const TERMS_TO_KNOW = 8;
const MOST_ITEMS = 8;
/** The app draws headings of three levels. */
const LEVELS = 3;

const headed = (level: number, title: string) => `${'#'.repeat(level)} ${title}`;
const titled = ({ title, section }: Branch, pages: string[]) =>
  `${title || '概述'}${pages.length > 1 ? `（第 ${section.page} 页）` : ''}`;

function read(pages: string[], firstPage: number) {
  const { sections, sentences } = study(pages, firstPage);
  const told = new Map<Section, Fact[]>(sections.map((section) => [section, []]));
  for (const sentence of sentences) told.get(sentence.section)?.push(sentence);
  const isEmpty = !sentences.length && !sections.some((section) => listsOf(section).length);
  return isEmpty ? refuse(400, '资料里没有可以整理的完整句子') : { sections, sentences, told };
}
type Known = ReturnType<typeof read>;

/** The sentences that say most, in their order: each about something else, and one of each section before a second. */
function pointsOf(sections: Section[], { told }: Known, most: number): Point[] {
  const points = sections.flatMap((section) => {
    const own = told.get(section) ?? [];
    const clear = own.filter(({ standsAlone }) => standsAlone);
    // Below its heading also a sentence is understood that would say little elsewhere.
    return (clear.length ? clear : own.slice(0, 2))
      .map(({ text, terms }) => {
        const burden = Math.max(0, lengthOf(text) - 60) / 4;
        const term = terms.find(({ tag }) => tag !== NUMBER)?.text;
        return {
          term,
          text,
          place: own.findIndex((one) => one.text === text),
          worth: (terms[0]?.weight ?? 0) - burden,
        };
      })
      .sort((one, other) => other.worth - one.worth)
      .map((point, turn) => ({ ...point, turn, section: sections.indexOf(section) }));
  });
  const seen = new Set<string>();
  return points
    .sort((one, other) => one.turn - other.turn || other.worth - one.worth)
    .filter(({ term }) => !term || (!seen.has(term) && seen.add(term)))
    .slice(0, most)
    .sort((one, other) => one.section - other.section || one.place - other.place);
}

/** What the whole text turns on. Those that a longer one holds are left out. */
function mainTerms({ sentences }: Known) {
  const nouns = sentences.flatMap((sentence) => sentence.nouns.filter(({ isTerm }) => isTerm));
  const weights = new Map(nouns.map(({ text, weight }) => [text, weight]));
  const sorted = [...weights].sort(([, one], [, other]) => other - one).map(([text]) => text);
  return sorted
    .slice(0, 2 * TERMS_TO_KNOW)
    .filter((text, _, all) => !all.some((other) => other !== text && other.includes(text)))
    .slice(0, TERMS_TO_KNOW);
}

/** What a section lists, each list with the line that leads to it. */
const listsOf = ({ text }: Section) =>
  passagesOf(text)
    .filter((passage) => passage.text && isList(passage))
    .map(({ text, items }) => ({ text: sentencesOf(text).at(-1) ?? '', items: items.slice(0, MOST_ITEMS) }));

/** What a document is about, part by part, in its own weightiest sentences. */
export function makeSummary(title: string, pages: string[], firstPage: number) {
  const known = read(pages, firstPage);
  const terms = mainTerms(known);
  const parts = contentsOf(known.sections).flatMap((branch) => {
    const sections = allIn(branch).map(({ section }) => section);
    const points = pointsOf(sections, known, Math.min(2 + sections.length, 5));
    return points.length
      ? ['', headed(2, titled(branch, pages)), ...points.map(({ text }) => `- ${text}`)]
      : [];
  });
  return [headed(1, title), ...(terms.length ? ['', `**关键词**：${terms.join('、')}`] : []), ...parts].join(
    '\n',
  );
}

/** The sections of a document one below the other, with what to know of each. */
export function makeOutline(title: string, pages: string[], firstPage: number) {
  const known = read(pages, firstPage);
  const item = (text: string, depth: number) => `${'  '.repeat(depth)}- ${text}`;
  const linesOf = (branch: Branch, level: number): string[] => {
    // What lies deeper than headings go stands in a list.
    const depth = Math.max(0, level - LEVELS);
    const points = pointsOf([branch.section], known, 4).map(({ term, text }) =>
      item(term ? text.replace(term, `**${term}**`) : text, depth),
    );
    const lists = listsOf(branch.section).flatMap(({ text, items }) => [
      item(text, depth),
      ...items.map((one) => item(one, depth + 1)),
    ]);
    const told = [...points, ...lists, ...branch.below.flatMap((below) => linesOf(below, level + 1))];
    const heading = depth
      ? [item(`**${branch.title}**`, depth - 1)]
      : ['', headed(level, titled(branch, pages))];
    return told.length ? [...heading, ...told] : [];
  };
  return [headed(1, title), ...contentsOf(known.sections).flatMap((branch) => linesOf(branch, 2))].join('\n');
}

/** A title in the map has room for so much. */
const ROOM = 50;

/** As many clauses as there is room for. */
function fitting(text: string) {
  const clauses = text.split(/(?<=[，,；;])/);
  while (clauses.length > 1 && lengthOf(clauses.join('')) > ROOM) clauses.pop();
  const told = clauses.join('');
  return told === text ? text : `${told.replace(/[，,；;]$/, '')}…`;
}

/** Below a term stands what is said of it: "进行有氧呼吸的主要场所". */
const withoutSubject = (text: string, term: string) =>
  text.startsWith(term) && !/^[的和与、]/.test(text.slice(term.length))
    ? text.slice(term.length).replace(/^(?:是指|指的是|就是|是|：)/, '')
    : text;

/** One root with a branch for each section, and below that what it speaks of, `depth` levels in all. */
export function makeMindmap(title: string, pages: string[], firstPage: number, depth: number) {
  const known = read(pages, firstPage);
  const pointLines = ({ section, below }: Branch, level: number): string[] => {
    if (level > depth) return [];
    const points = pointsOf([section], known, below.length ? 2 : 4).flatMap(({ term, text }) => {
      const told = fitting(text.replace(/。$/, ''));
      if (!term || level === depth) return [headed(level + 1, told)];
      return [headed(level + 1, term), headed(level + 2, withoutSubject(told, term))];
    });
    const lists = listsOf(section).flatMap(({ text, items }) => {
      const isAll = !points.length;
      const told = items.map((one) => headed(isAll ? level + 1 : level + 2, one.replace(/[。；;]$/, '')));
      return isAll ? told : [headed(level + 1, text.replace(/[：:]$/, '')), ...told];
    });
    return [...points, ...lists];
  };
  const linesOf = (branch: Branch, level: number): string[] => {
    if (level > depth || !(branch.section.text || branch.below.length)) return [];
    const below = branch.below.flatMap((one) => linesOf(one, level + 1));
    return [headed(level + 1, nameOf(branch.title) || '概述'), ...pointLines(branch, level + 1), ...below];
  };
  const branches = contentsOf(known.sections);
  const [only] = branches;
  const lines =
    only && branches.length === 1 ? pointLines(only, 1) : branches.flatMap((branch) => linesOf(branch, 1));
  return [headed(1, title), ...lines].join('\n');
}
