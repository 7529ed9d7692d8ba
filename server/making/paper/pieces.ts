import { type Line, plain } from './lines';
import { type Field, labelsIn, type Mark, markOf } from './marks';
import { optionsIn, RIGHT, type Sign, withLetters } from './options';

/** Part of a line: words, an option, or what stands behind a label. */
export type Piece = {
  line: Line;
  isFirst: boolean;
  text: string;
  /** What counts it, and the text behind that. */
  mark?: Mark;
  /** Of an option. */
  letter?: string;
  /** What marks it as one: "A.", "①". */
  sign?: string;
  isRight?: boolean;
  field?: Field;
};

/** The lines in pieces: each option and each labelled answer by itself. */
export function piecesOf(lines: Line[]): Piece[] {
  withLetters(lines);
  const labels = lines.map(({ text }) => labelsIn(text));
  const ends = lines.map(({ text }, place) => labels[place]?.[0]?.from ?? text.length);
  const options = optionsIn(lines, ends);
  return lines.flatMap((line, place) => cut(line, options.get(place) ?? [], labels[place] ?? []));
}

const BRACKETED = /^[^()（）]*[)）]/;
function cut(line: Line, signs: Sign[], labels: ReturnType<typeof labelsIn>): Piece[] {
  const { text } = line;
  const first = signs[0]?.from === 0 ? undefined : markOf(text);
  // "（答案：C）"
  const end = labels[0] ? text.slice(0, labels[0].from).replace(/\s*[(（]$/, '').length : text.length;
  const pieces: Piece[] = [];
  const add = (words: string, more: Partial<Piece> = {}) =>
    pieces.push({ line, isFirst: !pieces.length, text: words.trim(), ...more });
  const stem = text.slice(0, signs[0]?.from ?? end);
  const counted = first && { ...first, text: stem.slice(text.length - first.text.length).trim() };
  if (stem.trim()) add(stem, { mark: counted });
  for (const [place, { from, to, letter, isTicked }] of signs.entries()) {
    const words = text.slice(to, signs[place + 1]?.from ?? end).trim();
    const own = words.replace(RIGHT, '').trim();
    const isRight = isTicked || (own !== '' && own !== words);
    add(own || words, { letter, isRight, sign: text.slice(from, to) });
  }
  for (const [place, { field, from, to }] of labels.entries()) {
    const told = text.slice(to, labels[place + 1]?.from);
    // "（答案：C）" within a question
    const within = /[(（]/.test(text[from - 1] ?? '') ? BRACKETED.exec(told)?.[0] : undefined;
    const isRight = field === 'chosen' && /回答正确/.test(told);
    add(plain(within?.slice(0, -1) ?? told), { field: isRight ? 'answer' : field });
    if (within && told.slice(within.length).trim()) add(told.slice(within.length));
  }
  return pieces;
}
