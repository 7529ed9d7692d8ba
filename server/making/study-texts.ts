import { type Branch, type Section, sectionsOf, treeOf } from './sections';
import { isNumber, sentencesOf, termFinder } from './sentences';

type Point = { term: string; sentence: string };
const TERMS_TO_KNOW = 8;

/** Finds what a text turns on: the terms that it keeps coming back to, and the sentences that hold most of them. */
function weigher(whole: string) {
  const all = sentencesOf(whole);
  const termsOf = termFinder(all);
  const counts = new Map<string, number>();
  for (const term of all.flatMap(termsOf)) counts.set(term, (counts.get(term) ?? 0) + 1);
  const weightOf = (term: string) => Math.min(counts.get(term) ?? 0, 5);
  const sentenceWeight = (sentence: string) =>
    termsOf(sentence).reduce((sum, term) => sum + weightOf(term), 0) / Math.sqrt(sentence.length);

  return {
    keySentences(text: string, most: number) {
      const sentences = sentencesOf(text);
      const heaviest = sentences.toSorted((one, other) => sentenceWeight(other) - sentenceWeight(one));
      const chosen = new Set(heaviest.slice(0, most));
      return sentences.filter((sentence) => chosen.has(sentence));
    },
    /** Terms with what the text says of each; no sentence speaks twice. */
    points(text: string, most: number): Point[] {
      const sentences = sentencesOf(text);
      const terms = [...new Set(sentences.flatMap(termsOf))].filter((term) => !isNumber(term));
      const used = new Set<string>();
      const points: Point[] = [];
      for (const term of terms.toSorted((one, other) => weightOf(other) - weightOf(one))) {
        const sentence = sentences.find((one) => one.includes(term) && !used.has(one));
        if (!sentence || points.length === most) continue;
        used.add(sentence);
        points.push({ term, sentence });
      }
      return points.toSorted(
        (one, other) => sentences.indexOf(one.sentence) - sentences.indexOf(other.sentence),
      );
    },
  };
}

const headed = (level: number, title: string) => `${'#'.repeat(Math.min(level, 6))} ${title}`;
const named = ({ title, page }: Section, pages: string[]) =>
  `${title || '概述'}${pages.length > 1 ? `（第 ${page} 页）` : ''}`;

/** What a document is about, section by section, in its own weightiest sentences. */
export function makeSummary(title: string, pages: string[], firstPage: number) {
  const whole = pages.join('\n');
  const { keySentences, points } = weigher(whole);
  const terms = points(whole, TERMS_TO_KNOW).map(({ term }) => term);
  const parts = sectionsOf(pages, firstPage).flatMap((section) => {
    const sentences = keySentences(section.text, 3);
    return sentences.length
      ? ['', headed(2, named(section, pages)), ...sentences.map((sentence) => `- ${sentence}`)]
      : [];
  });
  return [headed(1, title), '', `**关键词**：${terms.join('、')}`, ...parts].join('\n');
}

/** The sections of a document one below the other, with the terms to know in each. */
export function makeOutline(title: string, pages: string[], firstPage: number) {
  const { points } = weigher(pages.join('\n'));
  const linesOf = (branch: Branch, level: number): string[] => [
    '',
    headed(level, named(branch, pages)),
    ...points(branch.text, 4).map(({ term, sentence }) => `- **${term}**：${sentence}`),
    ...branch.below.flatMap((below) => linesOf(below, level + 1)),
  ];
  const tree = treeOf(sectionsOf(pages, firstPage));
  return [headed(1, title), ...tree.flatMap((branch) => linesOf(branch, 2))].join('\n');
}

/** One root with a branch for each section, and below that what it speaks of, `depth` levels in all. */
export function makeMindmap(title: string, pages: string[], firstPage: number, depth: number) {
  const whole = pages.join('\n');
  const { points } = weigher(whole);
  const pointLines = (text: string, level: number, most: number) =>
    level > depth
      ? []
      : points(text, most).flatMap(({ term, sentence }) => [
          headed(level + 1, term),
          ...(level < depth ? [headed(level + 2, sentence)] : []),
        ]);
  const linesOf = (branch: Branch, level: number): string[] => {
    if (level > depth) return [];
    const below = branch.below.flatMap((one) => linesOf(one, level + 1));
    return [
      headed(level + 1, branch.title || '概述'),
      ...(below.length ? below : pointLines(branch.text, level + 1, 4)),
    ];
  };
  const tree = treeOf(sectionsOf(pages, firstPage));
  // One heading over everything is the document's title, and gives no branches of its own.
  const branches = tree.length > 1 ? tree : (tree[0]?.below ?? []);
  const lines =
    branches.length > 1 ? branches.flatMap((branch) => linesOf(branch, 1)) : pointLines(whole, 1, 6);
  return [headed(1, title), ...lines].join('\n');
}
