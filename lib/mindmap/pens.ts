import type { SkFont } from '@shopify/react-native-skia';
import type { FontsOf } from '@/lib/drawing/fonts';
import { setText } from '@/lib/drawing/set-text';
import { type Letters, lettersAt } from './look';

export type Pens = ReturnType<typeof openPens>;

/** What a map is written with, and measured for. */
export function openPens(fontsOf: FontsOf) {
  const pens = new Map<Letters, { fonts: SkFont[]; widths: Map<string, number> }>();
  function penFor(letters: Letters) {
    const pen = pens.get(letters) ?? { fonts: fontsOf(letters.family, letters.size), widths: new Map() };
    pens.set(letters, pen);
    return pen;
  }
  return {
    measure(character: string, depth: number) {
      const { fonts, widths } = penFor(lettersAt(depth));
      const width = widths.get(character) ?? setText(character, fonts).width;
      widths.set(character, width);
      return width;
    },
    set: (text: string, letters: Letters) => setText(text, penFor(letters).fonts),
  };
}
