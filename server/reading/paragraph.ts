import { between } from '@/lib/library/unwrapped';

/** A line as it stands before the next one of its paragraph. */
export const beforeNext = (line: string, next: string) =>
  /[a-z]-$/.test(line) && /^\p{L}/u.test(next) ? line.slice(0, -1) : line + between(line, next);

export const joined = (lines: string[]) =>
  lines
    .map((line, place) => (place + 1 < lines.length ? beforeNext(line, lines[place + 1] ?? '') : line))
    .join('');
