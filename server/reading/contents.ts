import { isFence } from '@/lib/markdown';

/** Fewer lines that stand again below are no list of contents. */
const ENOUGH = 4;
const LONGEST = 150;
const MARK = /^(?:#{1,6}|-) /;
/** "第一章", "Chapter 1", "1.2", "A.1" */
const NUMBER =
  /^(?:第\s?[\d一二三四五六七八九十百]+\s?[编篇章节]|(?:Chapter|Appendix|Part)\s[\dA-Z]+(?=[.:\s])|((?:\d+|[A-Z](?=\.\d+(?:\.\d+)*\s))(?:\.\d+)*)(?=[.、\s\p{Script=Han}]))[.、:]?\s*/u;
const HEADING = new RegExp(`^#|${NUMBER.source}`, 'u');
/** Its heading may stand in another file. With a date it tells of a version. */
const OF_SECTION = /^(?:\d+|[A-Z])\.\d+(?!.*\d{4}[-/.年]\d)[^。；;]{0,80}$/;

/** "1. A" is no heading, though an explanation begins with it as well. */
const ANSWER = /^(?:[A-H]+|[对错])$/;
const PAGE = /\t\s*\d+$/;

/** What a heading and the entry that leads to it have in common: all of it, or the words without their number. */
function namesOf(line: string) {
  if (line.length > LONGEST) return [];
  const title = line.trim().replace(MARK, '').replace(PAGE, '').replace(/\s+/g, ' ');
  const words = title.replace(NUMBER, '').replace(/[^\p{L}\p{N}]/gu, '');
  return words && !ANSWER.test(words) ? [title, words] : [];
}

/** A text without its list of contents: lines that stand again below, each with text of its own. Those are headings. */
export function withoutContents(text: string) {
  const lines = text.split('\n');
  let isCode = false;
  const written = lines.flatMap((line, place) => {
    if (isFence(line)) isCode = !isCode;
    return line.trim() ? { line: line.trim(), place, names: isCode ? [] : namesOf(line) } : [];
  });
  const last = new Map(
    written.flatMap(({ line, names }, order) =>
      HEADING.test(line) ? names.map((name) => [name, order]) : [],
    ),
  );
  const dropped = new Set<number>();
  /** Each title with its place, and where it stands again. */
  let entries = new Map<string, { place: number; heading?: number }>();

  function end(order: number) {
    const headings = [...entries.values()].flatMap(({ heading = 0 }) => (heading >= order ? heading : []));
    const isList = (headings.at(-1) ?? 0) - (headings[0] ?? 0) >= 2 * headings.length;
    if (headings.length >= ENOUGH && isList) {
      for (const { place } of entries.values()) dropped.add(place);
      for (const heading of headings) {
        const { line = '', place = 0 } = written[heading] ?? {};
        const depth = NUMBER.exec(line)?.[1]?.split('.').length ?? 1;
        if (!line.startsWith('#')) lines[place] = `${'#'.repeat(Math.min(depth, 6))} ${line}`;
      }
    }
    entries = new Map();
  }
  for (const [order, { line, place, names }] of written.entries()) {
    const [title = ''] = names;
    if (entries.has(title)) end(order);
    const heading = names.map((name) => last.get(name) ?? 0).find((found) => found > order);
    if (title && (heading || OF_SECTION.test(line))) entries.set(title, { place, heading });
    else end(order);
  }
  return lines.filter((_, place) => !dropped.has(place)).join('\n');
}
