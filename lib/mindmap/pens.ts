import type { SkFont } from '@shopify/react-native-skia';
import type { FontOf } from '@/lib/drawing/fonts';
import { type Letters, lettersAt } from './look';

export type Pens = ReturnType<typeof openPens>;

/** What a map is written with, and measured for. */
export function openPens(fontOf: FontOf) {
  const pens = new Map<Letters, { font: SkFont; widths: Map<string, number> }>();
  function penFor(letters: Letters) {
    const pen = pens.get(letters) ?? { font: fontOf(letters.family, letters.size), widths: new Map() };
    pens.set(letters, pen);
    return pen;
  }
  /** The faces hold no emoji, and would draw a box in its place. */
  function drawable(text: string, font: SkFont) {
    if (!font.getGlyphIDs(text).includes(0)) return text;
    return [...text].filter((character) => font.getGlyphIDs(character)[0]).join('');
  }
  return {
    measure(character: string, depth: number) {
      const { font, widths } = penFor(lettersAt(depth));
      const width = widths.get(character) ?? font.getTextWidth(drawable(character, font));
      widths.set(character, width);
      return width;
    },
    /** A text with the font that it is to be drawn in. */
    written(text: string, letters: Letters) {
      const { font } = penFor(letters);
      return { text: drawable(text, font), font };
    },
  };
}
