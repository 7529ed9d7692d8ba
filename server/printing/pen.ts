/*
 * Measures and writes the text of a PDF piece by piece, as different faces may be needed within
 * one line. Both ways split a text by the same steps, so a line that was measured to fit also fits
 * when drawn. Both also leave the document with another font and size than before.
 */
import { inFaces } from '@/lib/drawing/in-faces';
import { facesOf, type Weight } from './faces';

type Font = { hasGlyphForCodePoint: (code: number) => boolean };
type Letters = { weight: Weight; size: number };

/** Writes in a PDF, each character in a face that has it. */
export function openPen(document: PDFKit.PDFDocument) {
  const faces = new Map<Weight, string[]>();
  const widths = new Map<string, number>();

  function has(face: string, text: string) {
    // Asks PDFKit's inner font object for its glyphs; on the way the face becomes the current one.
    const { font } = (document.font(face) as unknown as { _font: { font: Font } })._font;
    return [...text].every((character) => font.hasGlyphForCodePoint(character.codePointAt(0) ?? 0));
  }
  function piecesOf(text: string, weight: Weight) {
    const known = faces.get(weight) ?? facesOf(weight);
    faces.set(weight, known);
    return inFaces(text, known, has);
  }

  function widthOf(text: string, { weight, size }: Letters) {
    const key = `${weight}${text}`;
    let width = widths.get(key);
    if (width === undefined) {
      // Measured at size 1, a width serves all sizes: 20 becomes 220 at size 11. The key therefore
      // needs no size.
      document.fontSize(1);
      width = piecesOf(text, weight).reduce(
        (sum, piece) => sum + document.font(piece.face).widthOfString(piece.text),
        0,
      );
      widths.set(key, width);
    }
    return width * size;
  }

  return {
    widthOf,
    /** `y` is the line that the letters stand on. */
    write(text: string, x: number, y: number, letters: Letters & { color: string }) {
      let begin = x;
      for (const piece of piecesOf(text, letters.weight)) {
        document.font(piece.face).fontSize(letters.size).fillColor(letters.color);
        document.text(piece.text, begin, y, { baseline: 'alphabetic', lineBreak: false });
        // Most lines are one piece, and nothing comes after it.
        if (piece.text !== text) begin += document.widthOfString(piece.text);
      }
    },
  };
}
