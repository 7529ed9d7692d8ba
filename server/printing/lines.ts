import { BELONGS_BEFORE } from '@/lib/drawing/line-breaks';

/**
 * Words of letters, with their accents, phonetics and formulas, and gaps to fill in; Chinese breaks anywhere but after
 * an opening bracket.
 */
const PIECES =
  /（\s*）|[（《“「【]?(?:[\p{Script=Latin}\p{Script=Greek}\p{Script=Cyrillic}\p{Lm}\p{M}\p{N}_.%°+-]+|.)/gu;

/** A text in lines of that width; Latin words stay whole. */
export function linesOf(text: string, width: number, widthOf: (piece: string) => number) {
  const lines: string[] = [];
  for (const paragraph of text.split('\n')) {
    let line = '';
    let filled = 0;
    const add = (piece: string) => {
      const needed = widthOf(piece);
      if (line && filled + needed > width && !BELONGS_BEFORE.test(piece)) {
        lines.push(line.trimEnd());
        line = piece.trimStart();
        filled = line ? needed : 0;
      } else {
        line += piece;
        filled += needed;
      }
    };
    // What no line has room for, such as a long number, breaks anywhere.
    for (const [piece] of paragraph.matchAll(PIECES))
      for (const part of widthOf(piece) > width ? piece : [piece]) add(part);
    if (line.trim()) lines.push(line.trimEnd());
  }
  return lines;
}
