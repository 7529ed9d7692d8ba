import { createRequire } from 'node:module';
import { GlobalFonts, type SKRSContext2D } from '@napi-rs/canvas';

const find = createRequire(import.meta.url).resolve;
const FACES = { plain: '400Regular', bold: '700Bold' };

/** Chinese type for a canvas, of that many pixels. */
export function typeOf(face: keyof typeof FACES, size: number) {
  const family = `Drawn ${face}`;
  const name = FACES[face];
  if (!GlobalFonts.has(family))
    GlobalFonts.registerFromPath(
      find(`@expo-google-fonts/noto-sans-sc/${name}/NotoSansSC_${name}.ttf`),
      family,
    );
  return `${size}px "${family}"`;
}

/** No line begins with these. */
const CLOSING = /^[，。、；：？！）】」』”’…,.;:?!)\]]/;

/** A text in lines of that width; Latin words stay whole. */
export function linesOf(context: SKRSContext2D, text: string, width: number) {
  const lines: string[] = [];
  for (const paragraph of text.split('\n')) {
    let line = '';
    for (const [piece] of paragraph.matchAll(/[\w.%°+-]+|./gu)) {
      const isFull = context.measureText(line + piece).width > width;
      if (line && isFull && !CLOSING.test(piece)) {
        lines.push(line.trimEnd());
        line = piece.trimStart();
      } else line += piece;
    }
    if (line.trim()) lines.push(line.trimEnd());
  }
  return lines;
}
