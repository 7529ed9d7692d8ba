import { overlaid } from './composed';

/** What is drawn at its place on a line. */
export type Piece = { text: string; left: number; right: number };

/** A line as it is drawn. `end`: where its last sign ends; `edges`: between what stands apart. */
export type DrawnLine = {
  text: string;
  right: number;
  end: number;
  edges: [number, number][];
  /** `from`: where it begins in the text; `edge`: how many edges come before. */
  pieces: (Piece & { from: number; edge: number })[];
};

/** An accent is drawn over its letter, by more of its height than letters come close to each other. */
const OVERLAP = 0.15;
/** So much of a line's height between two words and they may stand in two cells. */
const APART = 0.85;
/** Stands between them, and in no text: it is no character. */
export const EDGE = '\ufdd0';
/** What has more is no line of text. */
const MOST_PIECES = 3000;
/** No line has more signs that its font lacks. */
const MOST_AHEAD = 100;
const WIDE = /[\u2e80-\uffff]/;

/** The next piece of a line. What was drawn before it and stands on its right, or where it leaves room, goes there. */
export function draw(line: DrawnLine, piece: Piece, size: number) {
  if (!piece.text.trim()) line.text += piece.text;
  else if (piece.left > line.end - OVERLAP * size || line.pieces.length > MOST_PIECES) put(line, piece, size);
  else {
    // Some programs make letters bold by drawing them twice.
    const isAgain = ({ text, left }: Piece) =>
      text === piece.text && Math.abs(left - piece.left) < 0.1 * size;
    const recent = line.pieces.slice(-MOST_AHEAD);
    if (recent.some(isAgain)) return;
    const ahead = recent.slice(recent.findLastIndex(({ left }) => left < piece.left + 1) + 1);
    const filling = filled(piece, size, ahead);
    const [first] = ahead;
    if (first && filling) {
      line.text = line.text.slice(0, first.from).trimEnd();
      line.edges.length = first.edge;
      line.pieces.length -= ahead.length;
      line.end = line.pieces.at(-1)?.right ?? piece.left;
      if (line.text && piece.left > line.end + 0.1 * size) line.text += ' ';
      for (const next of filling) put(line, next, size);
    } else {
      const text = overlaid(line.text, piece.text);
      line.pieces.push({ ...piece, from: line.text.length, edge: line.edges.length });
      [line.text, line.end, line.right] = [text, piece.right, Math.max(line.right, piece.right)];
    }
  }
}

function put(line: DrawnLine, piece: Piece, size: number) {
  const gap = piece.left - line.end;
  const [from, edge] = [line.text.length, line.edges.length];
  if (gap > APART * size) {
    line.edges.push([line.end, piece.left]);
    line.text += EDGE;
  }
  line.text += piece.text;
  line.pieces.push({ ...piece, from, edge });
  [line.end, line.right] = [piece.right, Math.max(line.right, piece.right)];
}

/**
 * Signs that a font lacks may be drawn before the words that leave room for them: "“", "”" and "叫做 胡佛村 。" What
 * stands on the right of the words follows them.
 */
export function filled({ text, left, right }: Piece, size: number, signs: Piece[]): Piece[] | undefined {
  const rest = [...signs].sort((one, other) => one.left - other.left);
  let [whole, at] = ['', left];
  const take = (until: number) => {
    const count = rest.findIndex((sign) => sign.left > until);
    const taken = rest.splice(0, count < 0 ? rest.length : count);
    whole += taken.map((sign) => sign.text.trim()).join('');
    return taken.at(-1)?.right;
  };
  for (const character of text) {
    const end = character === ' ' ? take(at + 0.7 * size) : undefined;
    if (!end) whole += character;
    at = end ?? at + size * (WIDE.test(character) ? 1 : character === ' ' ? 0.25 : 0.5);
  }
  if (rest.some((sign) => sign.left < right - 0.3 * size)) return;
  const end = take(right + 0.15 * size) ?? right;
  return [{ text: whole, left, right: end }, ...rest];
}
