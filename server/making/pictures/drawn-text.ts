import { GlobalFonts, type SKRSContext2D } from '@napi-rs/canvas';
import { facesOf } from '../../printing/faces';
import { linesOf as linesIn } from '../../printing/lines';

const WEIGHTS = { plain: '400Regular', bold: '700Bold' } as const;

/** To ask the canvas takes longer than to measure a line. */
const registered = new Set<string>();
/** Type for a canvas, of that many pixels; it looks for each character's face by itself. */
export function typeOf(face: keyof typeof WEIGHTS, size: number) {
  const families = facesOf(WEIGHTS[face]).map((file, place) => {
    const family = `Drawn ${face} ${place}`;
    if (!registered.has(family)) GlobalFonts.registerFromPath(file, family);
    registered.add(family);
    return `"${family}"`;
  });
  return `${size}px ${families.join(', ')}`;
}

/** A text in lines of that width. */
export const linesOf = (context: SKRSContext2D, text: string, width: number) =>
  linesIn(text, width, (piece) => context.measureText(piece).width);

/** From one line to the next, by the size of the type. */
const STEP = 1.45;
export const heightOf = (lines: string[], size: number) => lines.length * size * STEP;
const SMALLEST = 16;

/** Sets the largest type in which a text has room, with `gaps` by the size of the type, and answers it in its lines. */
export function fitted(
  context: SKRSContext2D,
  face: keyof typeof WEIGHTS,
  text: string,
  { width, height: room, gaps = 0 }: { width: number; height: number; gaps?: number },
  largest: number,
) {
  for (let size = largest; ; size -= 2) {
    context.font = typeOf(face, size);
    const lines = linesOf(context, text, width);
    const height = heightOf(lines, size);
    if (size <= SMALLEST || height + gaps * size <= room) return { size, lines, height };
  }
}

/** Draws lines in type of that size, one below the other. */
export function write(context: SKRSContext2D, lines: string[], size: number, x: number, y: number) {
  context.textBaseline = 'middle';
  for (const [row, line] of lines.entries()) context.fillText(line, x, y + (row + 0.5) * size * STEP);
}
