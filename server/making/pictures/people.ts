import { type Canvas, createCanvas } from '@napi-rs/canvas';
import { Tensor } from 'onnxruntime-web';
import { openModel } from '../../reading/models';

/** Where a face is, from its brows to its chin. */
export type Face = { x: number; y: number; size: number };
type Square = { left: number; top: number; side: number };

let opened: ReturnType<typeof openModels> | undefined;
async function openModels() {
  const open = (name: string) => openModel(`server/making/pictures/models/${name}.onnx`);
  const [face, person] = await Promise.all([open('face'), open('person')]);
  return { face, person };
}

/** A part of a picture, in so many points, each colour from `least` to 1. */
function valuesOf(picture: Canvas, { left, top, side }: Square, points: number, least: number) {
  const canvas = createCanvas(points, points);
  const context = canvas.getContext('2d');
  context.imageSmoothingQuality = 'high';
  const scale = points / side;
  context.setTransform(scale, 0, 0, scale, -left * scale, -top * scale);
  context.drawImage(picture, 0, 0);
  const { data } = context.getImageData(0, 0, points, points);
  const values = new Float32Array(3 * points * points);
  for (let at = 0; at < values.length; at++) {
    const value = data[4 * Math.floor(at / 3) + (at % 3)] ?? 0;
    values[at] = least + ((1 - least) * value) / 255;
  }
  return new Tensor('float32', values, [1, points, points, 3]);
}

const FACE_POINTS = 128;
/** The model looks from places in two grids, several times from each, and tells 16 numbers of what it sees there. */
const GRIDS = [
  { scores: 'Identity:0', boxes: 'Identity_2:0', cells: 16, looks: 2 },
  { scores: 'Identity_1:0', boxes: 'Identity_3:0', cells: 8, looks: 6 },
];
const NUMBERS = 16;
/** Faces of cats are less like it. */
const SURE = Math.log(0.7 / 0.3);

async function faceWithin(picture: Canvas, square: Square) {
  opened ??= openModels();
  const { face } = await opened;
  const seen = await face.run({ 'input:0': valuesOf(picture, square, FACE_POINTS, -1) });
  let best = SURE;
  let found: Face | undefined;
  for (const { scores, boxes, cells, looks } of GRIDS) {
    const [told, box] = [seen[scores], seen[boxes]].map((tensor) => tensor?.data as Float32Array);
    if (!told || !box) continue;
    for (const [at, score] of told.entries()) {
      if (score <= best) continue;
      best = score;
      const cell = Math.floor(at / looks);
      const [x = 0, y = 0, size = 0] = box.subarray(NUMBERS * at);
      const place = (cell: number, beside: number) =>
        square.side * ((cell + 0.5) / cells + beside / FACE_POINTS);
      found = {
        x: square.left + place(cell % cells, x),
        y: square.top + place(Math.floor(cell / cells), y),
        size: (square.side * size) / FACE_POINTS,
      };
    }
  }
  return found;
}

/** The face that shows best. Whoever stands further away is looked for in parts of the picture. */
export async function faceIn(picture: Canvas) {
  const { width, height } = picture;
  const side = Math.max(width, height);
  const whole = await faceWithin(picture, { left: (width - side) / 2, top: (height - side) / 2, side });
  if (whole) return whole;
  for (let top = 0; top + side / 2 <= height; top += side / 4)
    for (let left = 0; left + side / 2 <= width; left += side / 4) {
      const face = await faceWithin(picture, { left, top, side: side / 2 });
      if (face) return face;
    }
}

const PERSON_POINTS = 256;

/** Points that are less surely a person show what is behind them, too. */
const [LEAST, ENOUGH] = [0.5, 0.9];

/** Whoever has this face, as a picture of a square that is opaque where they are. */
export async function personWith(face: Face, picture: Canvas, square: Square) {
  opened ??= openModels();
  const { person } = await opened;
  const seen = await person.run({ picture: valuesOf(picture, square, PERSON_POINTS, 0) });
  const sure = seen.person?.data as Float32Array;
  const shape = createCanvas(PERSON_POINTS, PERSON_POINTS);
  const context = shape.getContext('2d');
  const pixels = context.createImageData(PERSON_POINTS, PERSON_POINTS);
  const [x, y] = [face.x - square.left, face.y - square.top].map((place) =>
    Math.floor((place * PERSON_POINTS) / square.side),
  );
  // From the face on, as far as it goes: who stands beside them isn't meant.
  const ahead = [(y ?? 0) * PERSON_POINTS + (x ?? 0)];
  for (let at = ahead.pop(); at !== undefined; at = ahead.pop()) {
    const opaque = ((sure[at] ?? 0) - LEAST) / (ENOUGH - LEAST);
    if (opaque <= 0 || pixels.data[4 * at + 3]) continue;
    pixels.data[4 * at + 3] = Math.max(1, 255 * opaque);
    ahead.push(at - PERSON_POINTS, at + PERSON_POINTS);
    if (at % PERSON_POINTS) ahead.push(at - 1);
    if ((at + 1) % PERSON_POINTS) ahead.push(at + 1);
  }
  context.putImageData(pixels, 0, 0);
  return shape;
}
