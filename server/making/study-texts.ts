import { fitting, itemsIn, type Known, type Point, paragraphsOf, pointsOf, read } from './points';
import { isName } from './study/naming';
import type { Section } from './study/section';
import { allIn, type Branch, contentsOf, nameOf, within } from './study/sections';
import { NUMBER } from './study/terms';

const TERMS_TO_KNOW = 8;
/** The app draws headings of three levels. */
const LEVELS = 3;

/** A long section has more to say than a short one. */
const roomFor = (section: Section, { told }: Known) =>
  Math.min(Math.max(FEWEST, Math.ceil((told.get(section)?.length ?? 0) / 2)), MOST);
const FEWEST = 4;
const MOST = 10;

const headed = (level: number, title: string) => `${'#'.repeat(level)} ${title}`;
const titled = ({ title, section }: Branch, pages: string[]) =>
  `${title || '概述'}${pages.length > 1 ? `（第 ${section.page} 页）` : ''}`;

/** What the text explains or names again and again. Those that a longer one holds are left out. */
function mainTerms({ facts }: Known) {
  const terms = facts
    .flatMap((fact) => fact.terms)
    .filter(
      ({ tag, text, isExplained, times = 0 }) => isExplained || (tag !== NUMBER && times > 1 && isName(text)),
    );
  const weights = new Map(terms.map(({ text, weight }) => [text, weight]));
  const sorted = [...weights].sort(([, one], [, other]) => other - one).map(([text]) => text);
  return sorted
    .slice(0, 2 * TERMS_TO_KNOW)
    .filter((text, _, all) => !all.some((other) => other !== text && other.includes(text)))
    .slice(0, TERMS_TO_KNOW);
}

/** What a document is about, part by part, in its own weightiest sentences. */
export function makeSummary(title: string, pages: string[], firstPage: number) {
  const known = read(pages, firstPage);
  const terms = mainTerms(known);
  const parts = contentsOf(known.sections).flatMap((branch) => {
    const sections = allIn(branch).map(({ section }) => section);
    const most = Math.min(2 + sections.length, 5);
    const points = pointsOf(sections, known, most).map(({ text }) => text);
    // Notes may say nothing but in their lists.
    const told = points.length ? points : sections.flatMap(itemsIn).slice(0, most);
    return told.length ? ['', headed(2, titled(branch, pages)), ...told.map((text) => `- ${text}`)] : [];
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
    const told = [
      ...paragraphsOf(branch.section, known, roomFor(branch.section, known)).flatMap(
        ({ points, lead, items }) => [
          ...points.map(({ term, text }) => item(term ? text.replace(term, `**${term}**`) : text, depth)),
          ...(lead ? [item(lead, depth)] : []),
          ...items.map((one) => item(one, depth + (lead ? 1 : 0))),
        ],
      ),
      ...branch.below.flatMap((below) => linesOf(below, level + 1)),
    ];
    const heading = depth
      ? [item(`**${branch.title}**`, depth - 1)]
      : ['', headed(level, titled(branch, pages))];
    return told.length ? [...heading, ...told] : [];
  };
  return [headed(1, title), ...contentsOf(known.sections).flatMap((branch) => linesOf(branch, 2))].join('\n');
}

/** One root with a branch for each section, and below that what it speaks of, `depth` levels in all. */
export function makeMindmap(title: string, pages: string[], firstPage: number, depth: number) {
  const known = read(pages, firstPage);
  const pointLines = ({ section, below }: Branch, level: number, above = ''): string[] => {
    if (level > depth) return [];
    const pointLine = ({ topic, text, meaning }: Point) => {
      if (!topic || !meaning || level === depth) return [headed(level + 1, text.replace(/[。.]$/, ''))];
      // What the branch is called needn't be said again.
      return topic === above
        ? [headed(level + 1, meaning)]
        : [headed(level + 1, topic), headed(level + 2, meaning)];
    };
    const told = paragraphsOf(section, known, below.length ? 2 : roomFor(section, known));
    return told.flatMap(({ points, lead, items }) => {
      const isAll = told.length === 1 && !points.length && /[：:]$/.test(lead);
      const caption = isAll ? '' : lead.replace(/[：:]$/, '');
      return [
        ...fitting(points).flatMap(pointLine),
        ...(caption ? [headed(level + 1, caption)] : []),
        ...items.map((one) => headed(level + (caption ? 2 : 1), one.replace(/[。；;]$/, ''))),
      ];
    });
  };
  const linesOf = (branch: Branch, level: number): string[] => {
    if (level > depth || !(branch.section.text || branch.below.length)) return [];
    const told = [
      ...pointLines(branch, level + 1, nameOf(branch.title)),
      ...branch.below.flatMap((one) => linesOf(one, level + 1)),
    ];
    return told.length || level === depth ? [headed(level + 1, nameOf(branch.title) || '概述'), ...told] : [];
  };
  const branches = within(contentsOf(known.sections));
  const [only] = branches;
  const lines =
    only && branches.length === 1 ? pointLines(only, 1) : branches.flatMap((branch) => linesOf(branch, 1));
  return [headed(1, title), ...lines].join('\n');
}
