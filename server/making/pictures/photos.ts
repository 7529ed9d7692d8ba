import { type Canvas, createCanvas, type ImageData, loadImage } from '@napi-rs/canvas';
import { type Cv, openCv } from '../../reading/open-cv';
import { Refusal } from '../../refusal';

type Mat = InstanceType<Cv['Mat']>;

/** More than this shows on no phone, and takes long. */
const LONGEST_SIDE = 1600;

async function read(bytes: Uint8Array) {
  const picture = await loadImage(Buffer.from(bytes)).catch(() => {
    throw new Refusal(422, '这张图片读不出来，请换一张');
  });
  const scale = Math.min(1, LONGEST_SIDE / Math.max(picture.width, picture.height));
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

/** Of a passport photo: its width by its height, and how much of the height the head takes from the top. */
const PORTRAIT = 5 / 7;
const CUT_WIDTH = 400;

/** Cuts the person out, and puts them onto a colour; without one the ground is clear. */
export async function makeIdPhoto(bytes: Uint8Array, color?: string): Promise<Uint8Array> {
  const [{ cv }, picture] = await Promise.all([openCv(), read(bytes)]);
  const { width, height } = picture;
  const mask = personIn(cv, picture);
  const cut = createCanvas(width, height);
  const context = cut.getContext('2d');
  context.drawImage(mask, 0, 0, width, height);
  context.globalCompositeOperation = 'source-in';
  context.drawImage(picture, 0, 0);

  const portrait = Math.min(width, height * PORTRAIT);
  const photo = createCanvas(Math.round(portrait), Math.round(portrait / PORTRAIT));
  const drawn = photo.getContext('2d');
  if (color) {
    drawn.fillStyle = color;
    drawn.fillRect(0, 0, photo.width, photo.height);
  }
  drawn.drawImage(cut, Math.round((photo.width - width) / 2), 0);
  return photo.toBuffer('image/png');
}

/** Looks for somebody in the middle: a head above, and shoulders down to the lower edge. */
function personIn(cv: Cv, picture: Canvas) {
  const scale = Math.min(1, CUT_WIDTH / picture.width);
  const small = createCanvas(Math.round(picture.width * scale), Math.round(picture.height * scale));
  small.getContext('2d').drawImage(picture, 0, 0, small.width, small.height);
  const { width, height } = small;
  const shape = held((keep) => {
    const colored = keep(cv.matFromImageData(dataOf(small) as never));
    const source = keep(new cv.Mat());
    cv.cvtColor(colored, source, cv.COLOR_RGBA2RGB);
    const mask = keep(new cv.Mat(height, width, cv.CV_8UC1, new cv.Scalar(cv.GC_BGD)));
    const oval = (x: number, y: number, across: number, down: number, kind: number) =>
      cv.ellipse(
        mask,
        new cv.Point(width * x, height * y),
        new cv.Size(width * across, height * down),
        ...([0, 0, 360, new cv.Scalar(kind), -1] as const),
      );
    oval(0.5, 0.4, 0.34, 0.4, cv.GC_PR_BGD);
    oval(0.5, 1.02, 0.56, 0.46, cv.GC_PR_FGD);
    oval(0.5, 0.4, 0.24, 0.29, cv.GC_PR_FGD);
    oval(0.5, 0.42, 0.1, 0.14, cv.GC_FGD);
    oval(0.5, 1.02, 0.24, 0.24, cv.GC_FGD);
    const [ground, person] = [keep(new cv.Mat()), keep(new cv.Mat())];
    cv.grabCut(source, mask, new cv.Rect(0, 0, width, height), ground, person, 5, cv.GC_INIT_WITH_MASK);
    for (let at = 0; at < mask.data.length; at++)
      mask.data[at] = mask.data[at] === cv.GC_FGD || mask.data[at] === cv.GC_PR_FGD ? 255 : 0;
    largest(cv, mask, keep);
    cv.GaussianBlur(mask, mask, new cv.Size(5, 5), 0);
    return Uint8Array.from(mask.data);
  });
  const context = small.getContext('2d');
  const alpha = context.createImageData(width, height);
  for (const [at, value] of shape.entries()) alpha.data[4 * at + 3] = value;
  context.putImageData(alpha, 0, 0);
  return small;
}

type Keep = <Thing extends { delete: () => void }>(thing: Thing) => Thing;

/** Keeps the largest shape, and fills its holes. */
function largest(cv: Cv, mask: Mat, keep: Keep) {
  const shapes = keep(new cv.MatVector());
  cv.findContours(mask, shapes, keep(new cv.Mat()), cv.RETR_EXTERNAL, cv.CHAIN_APPROX_SIMPLE);
  let best = -1;
  let size = 0;
  for (let at = 0; at < Number(shapes.size()); at++) {
    const area = cv.contourArea(keep(shapes.get(at)));
    if (area > size) [best, size] = [at, area];
  }
  mask.setTo(new cv.Scalar(0));
  if (best >= 0) cv.drawContours(mask, shapes, best, new cv.Scalar(255), -1);
}

type Corner = { x: number; y: number };

/** Finds a sheet by its edges, lays it flat, and makes it black on white. */
export async function makeScan(bytes: Uint8Array): Promise<Uint8Array> {
  const [{ cv }, picture] = await Promise.all([openCv(), read(bytes)]);
  const { data, width, height } = held((keep) => {
    const source = keep(cv.matFromImageData(dataOf(picture) as never));
    const gray = keep(new cv.Mat());
    cv.cvtColor(source, gray, cv.COLOR_RGBA2GRAY);
    const corners = sheetIn(cv, gray, keep);
    const flat = corners ? flattened(cv, gray, corners, keep) : gray;
    const light = keep(new cv.Mat());
    // What is left after the light of each place has been taken away has no shadows.
    const block = Math.max(15, Math.round(Math.min(flat.rows, flat.cols) / 40) * 2 + 1);
    cv.adaptiveThreshold(flat, light, 255, cv.ADAPTIVE_THRESH_GAUSSIAN_C, cv.THRESH_BINARY, block, 12);
    cv.medianBlur(light, light, 3);
    return { data: Uint8Array.from(light.data), width: light.cols, height: light.rows };
  });
  const scan = createCanvas(width, height);
  const context = scan.getContext('2d');
  const pixels: ImageData = context.createImageData(width, height);
  for (const [at, value] of data.entries()) pixels.data.set([value, value, value, 255], 4 * at);
  context.putImageData(pixels, 0, 0);
  return scan.toBuffer('image/png');
}

/** A smaller thing with four corners is something on the sheet. */
const LEAST_SHEET = 0.25;

function sheetIn(cv: Cv, gray: Mat, keep: Keep): Corner[] | undefined {
  const edges = keep(new cv.Mat());
  cv.GaussianBlur(gray, edges, new cv.Size(5, 5), 0);
  cv.threshold(edges, edges, 0, 255, cv.THRESH_BINARY + cv.THRESH_OTSU);
  const brush = keep(cv.getStructuringElement(cv.MORPH_RECT, new cv.Size(9, 9)));
  cv.morphologyEx(edges, edges, cv.MORPH_CLOSE, brush);
  const shapes = keep(new cv.MatVector());
  cv.findContours(edges, shapes, keep(new cv.Mat()), cv.RETR_EXTERNAL, cv.CHAIN_APPROX_SIMPLE);
  let found: Corner[] | undefined;
  let size = LEAST_SHEET * gray.rows * gray.cols;
  for (let at = 0; at < Number(shapes.size()); at++) {
    const shape = keep(shapes.get(at));
    const area = cv.contourArea(shape);
    if (area <= size) continue;
    const outline = keep(new cv.Mat());
    cv.approxPolyDP(shape, outline, 0.02 * cv.arcLength(shape, true), true);
    if (outline.rows !== 4) continue;
    const [x1 = 0, y1 = 0, x2 = 0, y2 = 0, x3 = 0, y3 = 0, x4 = 0, y4 = 0] = outline.data32S;
    found = [
      { x: x1, y: y1 },
      { x: x2, y: y2 },
      { x: x3, y: y3 },
      { x: x4, y: y4 },
    ];
    size = area;
  }
  return found;
}

function flattened(cv: Cv, gray: Mat, corners: Corner[], keep: Keep) {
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
  cv.warpPerspective(gray, flat, keep(cv.getPerspectiveTransform(from, to)), new cv.Size(width, height));
  return flat;
}
