import { type Canvas, createCanvas, ImageData, loadImage } from '@napi-rs/canvas';
import { type Cv, openCv } from '../../reading/open-cv';
import { Refusal } from '../../refusal';
import { faceIn, personWith } from './people';

type Mat = InstanceType<Cv['Mat']>;

/** As phones take pictures: small print on a whole sheet needs all of it, and a helper's memory holds no more. */
const MOST_POINTS = 4096 * 3072;

async function read(bytes: Uint8Array) {
  const picture = await loadImage(Buffer.from(bytes)).catch(() => {
    throw new Refusal(422, '这张图片读不出来，请换一张');
  });
  const scale = Math.min(1, Math.sqrt(MOST_POINTS / (picture.width * picture.height)));
  const [width, height] = [picture.width, picture.height].map((side) =>
    Math.max(1, Math.round(side * scale)),
  );
  const canvas = createCanvas(width ?? 1, height ?? 1);
  canvas.getContext('2d').drawImage(picture, 0, 0, canvas.width, canvas.height);
  return canvas;
}
const dataOf = (canvas: Canvas) => canvas.getContext('2d').getImageData(0, 0, canvas.width, canvas.height);

/** Frees what the library holds, whatever happens meanwhile. */
function held<Result>(work: (keep: <Thing extends { delete: () => void }>(thing: Thing) => Thing) => Result) {
  const things: { delete: () => void }[] = [];
  try {
    return work((thing) => {
      things.push(thing);
      return thing;
    });
  } finally {
    for (const thing of things) thing.delete();
  }
}

/** Of a passport photo: its width by its height, and its height by that of a face from brows to chin. */
const PORTRAIT = 5 / 7;
const [LEAST_ROUND_FACE, ROUND_FACE] = [2.4, 3.1];

/** Cuts the person out, and puts their head and shoulders onto a colour; without one the ground is clear. */
export async function makeIdPhoto(bytes: Uint8Array, color?: string): Promise<Uint8Array> {
  const picture = await read(bytes);
  const face = await faceIn(picture);
  if (!face) throw new Refusal(422, '照片里没有找到人像，请换一张正面的半身照');
  // Nobody ends at an edge of their picture: where there is less of them, the photo shows less, too.
  const within = (2 * Math.min(face.x, picture.width - face.x)) / PORTRAIT;
  const side = Math.round(Math.min(ROUND_FACE * face.size, Math.max(LEAST_ROUND_FACE * face.size, within)));
  const top = Math.min(face.y - 0.46 * side, picture.height - side);
  const photo = createCanvas(Math.round(side * PORTRAIT), side);
  const left = face.x - photo.width / 2;
  const context = photo.getContext('2d');
  const square = { left: face.x - side / 2, top, side };
  context.drawImage(await personWith(face, picture, square), square.left - left, 0, side, side);
  context.globalCompositeOperation = 'source-in';
  context.drawImage(picture, -left, -top);
  if (color) {
    context.globalCompositeOperation = 'destination-over';
    context.fillStyle = color;
    context.fillRect(0, 0, photo.width, photo.height);
  }
  return photo.toBuffer('image/png');
}

type Keep = <Thing extends { delete: () => void }>(thing: Thing) => Thing;
type Corner = { x: number; y: number };

/** Finds a sheet by its edges, lays it flat, and makes its paper white. */
export async function makeScan(bytes: Uint8Array): Promise<Uint8Array> {
  const [{ cv }, picture] = await Promise.all([openCv(), read(bytes)]);
  const { data, width, height } = held((keep) => {
    const source = keep(cv.matFromImageData(dataOf(picture) as never));
    cv.cvtColor(source, source, cv.COLOR_RGBA2RGB);
    const corners = sheetIn(cv, source, keep);
    const flat = corners ? flattened(cv, source, corners, keep) : source;
    if (isBoard(cv, flat, keep)) cv.bitwise_not(flat, flat);
    // What is left after the light of each place has been taken away has no shadows.
    cv.divide(flat, lightOn(cv, flat, keep), flat, 255);
    flat.convertTo(flat, -1, CONTRAST, 255 * (1 - CONTRAST * PAPER));
    cv.cvtColor(flat, flat, cv.COLOR_RGB2RGBA);
    return { data: Uint8ClampedArray.from(flat.data), width: flat.cols, height: flat.rows };
  });
  const scan = createCanvas(width, height);
  scan.getContext('2d').putImageData(new ImageData(data, width, height), 0, 0);
  return scan.toBuffer('image/png');
}

/** What is nearly as light as the paper around it is paper; the rest is so much darker for it. */
const PAPER = 0.9;
const CONTRAST = 1.5;

function small(cv: Cv, sheet: Mat, keep: Keep) {
  const copy = keep(new cv.Mat());
  const scale = 400 / Math.max(sheet.rows, sheet.cols);
  cv.resize(sheet, copy, new cv.Size(0, 0), scale, scale, cv.INTER_AREA);
  return copy;
}

/** Dark, with something lighter written on it. */
function isBoard(cv: Cv, sheet: Mat, keep: Keep) {
  const [seen, ground, written] = [small(cv, sheet, keep), keep(new cv.Mat()), keep(new cv.Mat())];
  cv.cvtColor(seen, seen, cv.COLOR_RGB2GRAY);
  cv.medianBlur(seen, ground, 21);
  const amount = (mat: Mat) => cv.mean(mat)[0] ?? 0;
  cv.subtract(seen, ground, written);
  const lighter = amount(written);
  cv.subtract(ground, seen, written);
  return amount(ground) < 128 && lighter > amount(written);
}

/** How light the paper is at each place, also below what is written there. */
function lightOn(cv: Cv, sheet: Mat, keep: Keep) {
  const light = small(cv, sheet, keep);
  const brush = keep(cv.getStructuringElement(cv.MORPH_ELLIPSE, new cv.Size(13, 13)));
  cv.morphologyEx(light, light, cv.MORPH_CLOSE, brush);
  cv.GaussianBlur(light, light, new cv.Size(13, 13), 0);
  cv.resize(light, light, new cv.Size(sheet.cols, sheet.rows), 0, 0, cv.INTER_LINEAR);
  return light;
}

/** A smaller thing with four corners is something on the sheet. */
const LEAST_SHEET = 0.25;
/** Its edges show also in a small copy. */
const SHEET_SIDE = 1600;

function sheetIn(cv: Cv, picture: Mat, keep: Keep): Corner[] | undefined {
  const edges = keep(new cv.Mat());
  const scale = Math.min(1, SHEET_SIDE / Math.max(picture.rows, picture.cols));
  cv.resize(picture, edges, new cv.Size(0, 0), scale, scale, cv.INTER_AREA);
  cv.cvtColor(edges, edges, cv.COLOR_RGB2GRAY);
  cv.GaussianBlur(edges, edges, new cv.Size(5, 5), 0);
  cv.threshold(edges, edges, 0, 255, cv.THRESH_BINARY + cv.THRESH_OTSU);
  const brush = keep(cv.getStructuringElement(cv.MORPH_RECT, new cv.Size(9, 9)));
  cv.morphologyEx(edges, edges, cv.MORPH_CLOSE, brush);
  const shapes = keep(new cv.MatVector());
  cv.findContours(edges, shapes, keep(new cv.Mat()), cv.RETR_EXTERNAL, cv.CHAIN_APPROX_SIMPLE);
  let found: Corner[] | undefined;
  let size = LEAST_SHEET * edges.rows * edges.cols;
  for (let at = 0; at < Number(shapes.size()); at++) {
    const shape = keep(shapes.get(at));
    const area = cv.contourArea(shape);
    if (area <= size) continue;
    const outline = keep(new cv.Mat());
    cv.approxPolyDP(shape, outline, 0.02 * cv.arcLength(shape, true), true);
    if (outline.rows !== 4) continue;
    const places = [...outline.data32S].map((place) => place / scale);
    found = [0, 2, 4, 6].map((at) => ({ x: places[at] ?? 0, y: places[at + 1] ?? 0 }));
    size = area;
  }
  return found;
}

function flattened(cv: Cv, picture: Mat, corners: Corner[], keep: Keep) {
  const by = (rank: (corner: Corner) => number) =>
    corners.toSorted((one, other) => rank(one) - rank(other))[0] as Corner;
  const [first, second, third, fourth] = [
    by(({ x, y }) => x + y),
    by(({ x, y }) => y - x),
    by(({ x, y }) => -x - y),
    by(({ x, y }) => x - y),
  ];
  const far = (one: Corner, other: Corner) => Math.hypot(one.x - other.x, one.y - other.y);
  const width = Math.max(1, Math.round(Math.max(far(first, second), far(fourth, third))));
  const height = Math.max(1, Math.round(Math.max(far(first, fourth), far(second, third))));
  const points = (list: number[]) => keep(cv.matFromArray(4, 1, cv.CV_32FC2, list));
  const from = points([first, second, third, fourth].flatMap(({ x, y }) => [x, y]));
  const to = points([0, 0, width, 0, width, height, 0, height]);
  const flat = keep(new cv.Mat());
  cv.warpPerspective(picture, flat, keep(cv.getPerspectiveTransform(from, to)), new cv.Size(width, height));
  return flat;
}
