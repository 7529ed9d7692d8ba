import { isFence } from '@/lib/markdown';

/** A shorter line names what follows. */
const ENDED = /.{20}[。！？.!?”"）)]$/;
const ITEM = /^(?:[-*+•●▪·]\s|\d+[.．、)）])/;

/** What it costs to cut before a line, of which the one before says this: a program and a row are cut last. */
function priceOf(line: string, before: string, said: string, isCode: boolean) {
  if (isCode) return before.trim() ? 1 : 0.7;
  if (ENDED.test(said) && !/^\s/.test(line)) return 0;
  return ITEM.test(line) || !before.trim() ? 0.3 : 0.8;
}

/** At which lines a text is best cut in so many pieces of about one length. */
export function cutsIn(lines: string[], count: number) {
  const room = lines.reduce((sum, line) => sum + line.length + 1, 0) / count;
  const cuts = new Map<number, { at: number; price: number }>();
  let [length, isCode, before, said] = [0, false, '', ''];
  for (const [at, line] of lines.entries()) {
    const order = Math.round(length / room);
    const aside = Math.abs(length / room - order);
    const price = aside + priceOf(line, before, said, isCode);
    const mayCut = order > 0 && order < count && line.trim() && !(isCode && isFence(line));
    if (mayCut && price < (cuts.get(order)?.price ?? 2)) cuts.set(order, { at, price });
    if (isFence(line)) isCode = !isCode;
    length += line.length + 1;
    before = line;
    said = line.trim() || said;
  }
  return [...cuts.values()].map(({ at }) => at);
}

const LONGEST_OPENING = 20;
const MARKS = /!?\[([^[\]]*)\]\([^()]*\)|^[#>\s]+|[*`|_]+/g;

/** What the first lines of a text say, without programs and marks. */
export const wordsIn = (lines: string[]) =>
  lines
    .join('\n')
    .replace(/```[\s\S]*?(?:```|$)/g, '')
    .split('\n', 50)
    .map((line) => line.trim().replace(ITEM, '').replace(MARKS, '$1').trim());

/** The words that a text begins with, by which it can be known where nothing names it: "床前明月光…" */
export function openingOf(lines: string[]) {
  const line = wordsIn(lines).find((one) => /\p{L}{2}/u.test(one)) ?? '';
  const room = /\p{Script=Han}/u.test(line) ? LONGEST_OPENING : 2 * LONGEST_OPENING;
  if (line.length <= room) return line.replace(/[，。；：、,.;:]+$/, '');
  const begin = line.slice(0, room);
  return `${/^.{6,}(?=[，。；：、？！,.;:?!\s])/su.exec(begin)?.[0] ?? begin}…`;
}
