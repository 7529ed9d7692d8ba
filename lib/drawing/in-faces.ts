type Piece<Face> = { text: string; face: Face };

/**
 * A text in pieces, each in the first of the faces that has its characters: no single one has Chinese, phonetics,
 * formulas and emoji. What none has is left out, or a box would stand in its place.
 */
export function inFaces<Face extends object | string>(
  text: string,
  faces: Face[],
  has: (face: Face, text: string) => boolean,
) {
  const [first] = faces;
  if (first && has(first, text)) return [{ text, face: first }];
  const pieces: Piece<Face>[] = [];
  for (const character of text) {
    const face = faces.find((one) => has(one, character));
    const last = pieces.at(-1);
    if (last && last.face === face) last.text += character;
    else if (face) pieces.push({ text: character, face });
  }
  return pieces;
}
