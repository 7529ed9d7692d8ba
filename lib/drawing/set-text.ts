import type { SkFont } from '@shopify/react-native-skia';
import { inFaces } from './in-faces';

const has = (font: SkFont, text: string) => !font.getGlyphIDs(text).includes(0);

/** A text as it is drawn: where each piece of it begins, in which font, and how wide all of it is. */
export function setText(text: string, fonts: SkFont[]) {
  let width = 0;
  const pieces = inFaces(text, fonts, has).map((piece) => {
    const x = width;
    width += piece.face.getTextWidth(piece.text);
    return { text: piece.text, font: piece.face, x };
  });
  return { pieces, width };
}
