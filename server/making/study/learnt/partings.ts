import { likeliestBy } from '../../../learnt/choices';
import { kindOf, type Piece, stepOf } from './looks';

export const PARTINGS = 'server/making/study/learnt/partings.txt';

/** No name has more words. */
const MOST_WORDS = 15;
const LENGTHS = [1, 2, 3, 4, 5, 6, 8, 10, 13, 17, 25];

/** What can be seen of a name and what is told of it, for each word with which the latter could begin. */
export function partingsOf(pieces: Piece[]): string[][] {
  const from = pieces[0]?.from ?? 0;
  const [line = '', to = 0] = [pieces[0]?.line.text, pieces.at(-1)?.to];
  const kinds = pieces.map((piece) => kindOf(piece));
  const letters = kinds.map((kind) => kind[0]);
  const isVerb = (at: number) => kinds[at]?.startsWith('v');
  const firstVerb = kinds.findIndex((_, at) => at > 0 && isVerb(at));
  const comma = line.slice(from, to).search(/[，,。；;]/);
  const end = comma < 0 ? to : from + comma;
  return pieces.slice(1, MOST_WORDS).map(({ text, from: at }, place) => {
    const last = place;
    const next = place + 1;
    const kind = (by: number) => kinds[next + by] ?? '$';
    const letter = (by: number) => kind(by)[0];
    const name = line.slice(from, at).trim();
    const word = pieces[last]?.text ?? '';
    const gap = /\s/.test(line[at - 1] ?? '') ? '_' : '';
    return [
      `g${gap}`,
      `a${word}`,
      `v${text}`,
      `b${word} ${text}`,
      `c${text} ${pieces[next + 1]?.text}`,
      `T${kind(-1)}${kind(0)}${gap}`,
      `U${kind(-2)}${kind(-1)}${kind(0)}`,
      `V${kind(-1)}${kind(0)}${kind(1)}`,
      `W${letter(-2)}${letter(-1)}${letter(0)}${letter(1)}${letter(2)}`,
      `l${stepOf(at - from, LENGTHS)}`,
      `r${stepOf(to - at, LENGTHS)}`,
      `R${stepOf(end - at, LENGTHS)}${kind(0)}`,
      `f${Math.max(-3, Math.min(3, next - firstVerb))}`,
      `L${letters.slice(Math.max(0, next - 6), next).join('')}`,
      `S${letters.slice(next, next + 5).join('')}`,
      `N${letters.slice(0, Math.min(next, 6)).join('')} ${next}`,
      `h${letters.slice(0, next).includes('v')}${letters.slice(next).includes('v')}${letter(0)}`,
      `q${/[，,。；;]/.test(name)}`,
      `y${word.slice(-1)}${letter(0)}`,
      `z${text.length}${word.length}`,
    ];
  });
}

/** So likely its name is to be over where what is told begins: what it lacks says less than a name cut short. */
const LIKELY = 0.5;

/** Where what is told of a name begins among the words of both, and how sure that is. */
export function partedAt(pieces: Piece[]) {
  const likely = likeliestBy(PARTINGS, partingsOf(pieces));
  let sure = 0;
  const at = likely.findIndex((one) => {
    sure += one;
    return sure >= LIKELY;
  });
  return { at: at + 1, sure: likely[at] ?? 0 };
}
