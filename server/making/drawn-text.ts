import { GlobalFonts, type SKRSContext2D } from '@napi-rs/canvas';
import { facesOf } from '../printing/faces';
import { linesOf as linesIn } from '../printing/lines';

const WEIGHTS = { plain: '400Regular', bold: '700Bold' } as const;

/** Type for a canvas, of that many pixels; it looks for each character's face by itself. */
export function typeOf(face: keyof typeof WEIGHTS, size: number) {
  const families = facesOf(WEIGHTS[face]).map((file, place) => {
    const family = `Drawn ${face} ${place}`;
    if (!GlobalFonts.has(family)) GlobalFonts.registerFromPath(file, family);
    return `"${family}"`;
  });
  return `${size}px ${families.join(', ')}`;
}

/** A text in lines of that width. */
export const linesOf = (context: SKRSContext2D, text: string, width: number) =>
  linesIn(text, width, (piece) => context.measureText(piece).width);
