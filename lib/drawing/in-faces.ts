const MISSING = '〓';

type Piece<Face> = { text: string; face: Face };

/**
 * A text in pieces, each in the first of the faces that has its characters: no single one has Chinese, phonetics,
 * formulas and emoji. What none has is left out, or a box would stand in its place; but a rare Chinese character, as
 * in a name, leaves the sign that printers set for it.
 */
export function inFaces<Face extends object | string>(
  text: string,
  faces: Face[],
  has: (face: Face, text: string) => boolean,
) {
  const [first] = faces;
  if (first && has(first, text)) return [{ text, face: first }];
  const pieces: Piece<Face>[] = [];
  const faceFor = (character: string) => faces.find((face) => has(face, character));
  for (const written of text) {
    const isMissing = /\p{Script=Han}/u.test(written) && !faceFor(written);
    const character = isMissing ? MISSING : written;
    const face = faceFor(character);
    const last = pieces.at(-1);
    if (last && last.face === face) last.text += character;
    else if (face) pieces.push({ text: character, face });
  }
  return pieces;
}
