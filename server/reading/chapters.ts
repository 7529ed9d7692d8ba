/*
 * Turns lines such as "3. The map" into headings where numbered sections below bear them out. One
 * pass gathers the candidates and the first section of each number. Chapters with sections are
 * settled first, and their places and common indent then decide which other candidates count.
 */
import { headingMark } from './table';

const CHAPTER = /^([^\S\n]*)(\d{1,2})\.?[^\S\n]+(\S.{0,70}[^\s。；;.:：,，])$/;
const FIRST_SECTION = /^[^\S\n]*(\d{1,2})\.1\.?[^\S\n]+\S/;
/** Fewer chapters with sections are steps of a list. */
const ENOUGH = 2;

type Chapter = { number: number; place: number; indent: number };

/** "3. The map", apart from its neighbours, above "3.1. Doors": a text in which such lines are headings. */
export function withChapters(text: string) {
  const lines = text.split('\n');
  const candidates = new Map<number, Chapter[]>();
  const sections = new Map<number, number>();
  for (const [place, line] of lines.entries()) {
    const first = Number(FIRST_SECTION.exec(line)?.[1]);
    if (first && !sections.has(first)) sections.set(first, place);
    const [, indent = '', number] = CHAPTER.exec(line) ?? [];
    if (!number || lines[place - 1]?.trim() || lines[place + 1]?.trim()) continue;
    const chapter = { number: Number(number), place, indent: indent.length };
    candidates.set(chapter.number, [...(candidates.get(chapter.number) ?? []), chapter]);
  }
  const found = new Map<number, Chapter>();
  for (const [number, place] of sections) {
    // The nearest candidate above the section counts, if it stands below the first section of the
    // number before.
    const over = candidates.get(number)?.findLast((one) => one.place < place);
    if (over && over.place > (sections.get(number - 1) ?? -1)) found.set(number, over);
  }
  const [indent, ...others] = new Set([...found.values()].map((one) => one.indent));
  if (found.size < ENOUGH || others.length) return text;
  // Some chapters have no sections.
  for (let number = 1; number < 100; number++) {
    if (found.has(number)) continue;
    // Chapter 1 may start at the top, but a later one without its predecessor gets an empty range,
    // so no number is skipped. Two candidates within the range leave it unsettled.
    const from = found.get(number - 1)?.place ?? (number > 1 ? lines.length : -1);
    const to = found.get(number + 1)?.place ?? lines.length;
    const [one, ...more] = (candidates.get(number) ?? []).filter(
      ({ place, indent: own }) => place > from && place < to && own === indent,
    );
    if (one && !more.length) found.set(number, one);
  }
  for (const { place } of found.values()) lines[place] = headingMark(1) + lines[place]?.trim();
  return lines.join('\n');
}
