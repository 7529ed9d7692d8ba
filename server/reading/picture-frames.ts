import type { Canvas } from '@napi-rs/canvas';
import type { Cv } from './open-cv';

/** Where something lies in a picture: its middle, its size, and by how many degrees it is turned clockwise. */
export type Place = { x: number; y: number; width: number; height: number; turn: number };

/** A line of words, or a part of one, with what is ruled around it. */
export type Line = Place & { frame?: Place };

/** Ink is darker than the paper around it, by so much of 255, whatever the light. */
const [AROUND, DARKER] = [41, 12];
/** What is smaller is a gap within a sign, and what fills less of a rectangle one between signs. */
const [LEAST, FILLED] = [16, 0.85];

/** What lines close off, as they do the cells of a table, the smallest first. */
export function framesIn(cv: Cv, picture: Canvas): Place[] {
  const { width, height } = picture;
  const colours = cv.matFromImageData(picture.getContext('2d').getImageData(0, 0, width, height) as never);
  const [ink, order, shapes] = [new cv.Mat(), new cv.Mat(), new cv.MatVector()];
  const thick = cv.Mat.ones(3, 3, cv.CV_8U);
  try {
    cv.cvtColor(colours, ink, cv.COLOR_RGBA2GRAY);
    cv.adaptiveThreshold(ink, ink, 255, cv.ADAPTIVE_THRESH_MEAN_C, cv.THRESH_BINARY_INV, AROUND, DARKER);
    cv.dilate(ink, ink, thick);
    cv.findContours(ink, shapes, order, cv.RETR_CCOMP, cv.CHAIN_APPROX_SIMPLE);
    const frames: Place[] = [];
    for (let at = 0; at < Number(shapes.size()); at++) {
      // The last of the four tells what a hole is in.
      if ((order.data32S[4 * at + 3] ?? -1) < 0) continue;
      const shape = shapes.get(at);
      const { center, size, angle } = cv.minAreaRect(shape);
      const isFilled = cv.contourArea(shape) > FILLED * size.width * size.height;
      shape.delete();
      if (isFilled && Math.min(size.width, size.height) > LEAST)
        frames.push({ ...center, ...size, turn: angle });
    }
    return frames.sort((one, other) => one.width * one.height - other.width * other.height);
  } finally {
    for (const thing of [colours, ink, order, shapes, thick]) thing.delete();
  }
}

/** How far a place lies from the middle of another, along it and across. */
function within({ x, y, turn, width, height }: Place, [atX, atY]: [number, number]) {
  const [cos, sin] = [Math.cos((turn * Math.PI) / 180), Math.sin((turn * Math.PI) / 180)];
  const [right, down] = [(atX - x) * cos + (atY - y) * sin, (atY - y) * cos - (atX - x) * sin];
  return Math.abs(right) < width / 2 && Math.abs(down) < height / 2;
}

/** The parts of a line that lie in one frame each. */
export function cutBy(frames: Place[], line: Place): Line[] {
  const isAcross = line.width >= line.height;
  const [length, high] = isAcross ? [line.width, line.height] : [line.height, line.width];
  const along = ((line.turn + (isAcross ? 0 : 90)) * Math.PI) / 180;
  const [right, down] = [Math.cos(along), Math.sin(along)];
  const around = frames.filter(({ width, height }) => Math.min(width, height) > high);
  const steps = Math.max(1, Math.round((8 * length) / high));
  const parts: { frame?: Place; from: number; to: number }[] = [];
  for (let step = 0; step < steps; step++) {
    const [from, to] = [(length * step) / steps - length / 2, (length * (step + 1)) / steps - length / 2];
    const middle = (from + to) / 2;
    const frame = around.find((one) => within(one, [line.x + middle * right, line.y + middle * down]));
    const last = parts.at(-1);
    if (last && (!frame || last.frame === frame)) last.to = to;
    else if (last && !last.frame) Object.assign(last, { frame, to });
    else parts.push({ frame, from, to });
  }
  return parts.flatMap(({ frame, from, to }) => {
    const [middle, size] = [(from + to) / 2, to - from];
    // A line that reaches over the edge of its cell has no words there.
    if (parts.length > 1 && size < 0.6 * high) return [];
    return {
      ...line,
      x: line.x + middle * right,
      y: line.y + middle * down,
      ...(isAcross ? { width: size } : { height: size }),
      frame,
    };
  });
}

/** The same place as it lies on a page that is turned so: a single sign may be higher than wide. */
export function lyingBy<Some extends Place>(page: number, place: Some): Some {
  const quarters = Math.round((page - place.turn) / 90);
  const { width, height } = place;
  const isAcross = quarters % 2 !== 0;
  return {
    ...place,
    turn: place.turn + 90 * quarters,
    width: isAcross ? height : width,
    height: isAcross ? width : height,
  };
}
