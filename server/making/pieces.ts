import { isFence, linesIn } from '@/lib/markdown';
import { ITEM } from './study/sentences';

const ROW = /^\s*\|/;
const RULE = /^\s*\|[\s:|-]+$/;
/** A shorter line names what follows. */
const ENDED = /.{20}[。！？.!?”"）)]$/;

/** How much longer a piece may grow for a better place to end: between paragraphs, then between items or rows. */
const FOR_PARAGRAPH = 1;
const FOR_ITEM = 1.3;
const FOR_LINE = 1.6;
/** What would be left for a last piece of less than this goes with the one before. */
const LEAST = 0.4;

/** Cuts a text in about so many pieces. A program or a table that is too long for one goes on, as such, in the next. */
export function inPieces(text: string, count: number) {
  const room = text.length / count;
  const pieces: { begin: string; text: string }[] = [];
  let piece: string[] = [];
  let [length, left, begin, fence, last, said] = [0, text.length, '', '', '', ''];
  let head: string[] = [];

  /** How long a piece has to be to end before this line. */
  function patienceFor(line: string) {
    if (!line.trim() || (fence && isFence(line))) return Number.POSITIVE_INFINITY;
    if (fence) return last.trim() ? FOR_LINE : FOR_ITEM;
    if (ROW.test(line) && ROW.test(last)) return RULE.test(line) ? Number.POSITIVE_INFINITY : FOR_ITEM;
    if (ITEM.test(line.trim())) return FOR_ITEM;
    return ENDED.test(said) ? FOR_PARAGRAPH : last.trim() ? FOR_LINE : FOR_ITEM;
  }
  function end() {
    pieces.push({ begin, text: [...piece, ...(fence ? ['```'] : [])].join('\n') });
    [length, begin] = [0, ''];
  }

  for (const line of linesIn(text)) {
    if (length + line.length / 2 >= room * patienceFor(line) && left > room * LEAST) {
      end();
      piece = fence ? [fence] : ROW.test(line) && ROW.test(last) ? [...head] : [];
    }
    if (isFence(line)) fence = fence ? '' : line;
    else if (!fence && ROW.test(line) && !ROW.test(last)) head = [line];
    else if (!fence && RULE.test(line) && head[0] === last) head.push(line);
    piece.push(line);
    begin ||= line.trim();
    length += line.length + 1;
    left -= line.length + 1;
    last = line;
    said = line.trim() || said;
  }
  if (begin) end();
  return pieces;
}

const LONGEST_OPENING = 20;
const MARKS = /!?\[([^[\]]*)\]\([^()]*\)|[*`#>|_]+/g;

/** The words that a text begins with, by which it can be known where nothing names it: "床前明月光…" */
export function openingWords(text: string) {
  const lines = text.split('\n', 50).map((line) => line.trim().replace(ITEM, '').replace(MARKS, '$1').trim());
  const line = lines.find((one) => /\p{L}{2}/u.test(one)) ?? '';
  const room = /\p{Script=Han}/u.test(line) ? LONGEST_OPENING : 2 * LONGEST_OPENING;
  if (line.length <= room) return line.replace(/[，。；：、,.;:]+$/, '');
  const begin = line.slice(0, room);
  const [words = begin] = /^.{6,}(?=[，。；：、？！,.;:?!\s])/su.exec(begin) ?? [];
  return `${words}…`;
}
