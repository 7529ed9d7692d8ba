import type { Canvas } from '@napi-rs/canvas';
import type { Cv } from './open-cv';

/** Where something lies in a picture: its middle, its size, and by how many degrees it is turned clockwise. */
export type Place = { x: number; y: number; width: number; height: number; turn: number };

/** A line of words, or a part of one, with what is ruled around it. */
export type Line = Place & { frame?: Place };
/** What stands somewhere in a picture, and how sure that is. */
export type Words = Line & { text: string; sure: number };
/** There is room behind these. */
export const ROOMY = /[，。、；：！？”’）》】]$/;

/** Ink is darker than the paper that it stands on, by so much of 255, whatever the light. */
const DARKER = 30;
/** The paper shows in a picture of this size, in which no stroke is so wide. Its edge is no line: it is left out. */
const [SMALLER, WIDEST, WITH_EDGE] = [1 / 4, 11, 15];
/** What is smaller is a gap within a sign, and what fills less of a rectangle one between signs. */
const [LEAST, FILLED] = [16, 0.85];

/** Where a picture is darker than around: 0 is paper. */
export type Ink = { data: Uint8Array; width: number; height: number };

/** The ink of a picture, and what lines close off in it, as they do the cells of a table, the smallest first. */
export function framesIn(cv: Cv, picture: Canvas): { frames: Place[]; ink: Ink } {
  const { width, height } = picture;
  const colours = cv.matFromImageData(picture.getContext('2d').getImageData(0, 0, width, height) as never);
  const [ink, paper, order, shapes] = [new cv.Mat(), new cv.Mat(), new cv.Mat(), new cv.MatVector()];
  const square = (side: number) => cv.Mat.ones(side, side, cv.CV_8U);
  const [thick, wide, wider] = [square(3), square(WIDEST), square(WITH_EDGE)];
  try {
    cv.cvtColor(colours, ink, cv.COLOR_RGBA2GRAY);
    // The grain of a photo is no ink.
    cv.GaussianBlur(ink, ink, new cv.Size(3, 3), 0);
    // Measured by all that is around it, a thin line would break off wherever letters stand beside it.
    cv.resize(ink, paper, new cv.Size(0, 0), SMALLER, SMALLER, cv.INTER_AREA);
    cv.dilate(paper, paper, wide);
    cv.erode(paper, paper, wider);
    cv.resize(paper, paper, new cv.Size(width, height), 0, 0, cv.INTER_LINEAR);
    cv.subtract(paper, ink, ink);
    cv.threshold(ink, ink, DARKER, 255, cv.THRESH_BINARY);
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
    frames.sort((one, other) => one.width * one.height - other.width * other.height);
    return { frames, ink: { data: new Uint8Array(ink.data), width, height } };
  } finally {
    for (const thing of [colours, ink, paper, order, shapes, thick, wide, wider]) thing.delete();
  }
}

type Point = { x: number; y: number };
/** How far a point lies from the middle of a place, along it and below. */
export function seenFrom({ x, y, turn }: Place, point: Point) {
  const [cos, sin] = [Math.cos((turn * Math.PI) / 180), Math.sin((turn * Math.PI) / 180)];
  return {
    right: (point.x - x) * cos + (point.y - y) * sin,
    down: (point.y - y) * cos - (point.x - x) * sin,
  };
}
/** A point so far from the middle of a place. */
export function pointIn({ x, y, turn }: Place, right: number, down: number): Point {
  const [cos, sin] = [Math.cos((turn * Math.PI) / 180), Math.sin((turn * Math.PI) / 180)];
  return { x: x + right * cos - down * sin, y: y + right * sin + down * cos };
}
export function within(place: Place, point: Point) {
  const { right, down } = seenFrom(place, point);
  return Math.abs(right) < place.width / 2 && Math.abs(down) < place.height / 2;
}

/** A stretch of a place, from its middle. */
export const partOf = <Some extends Place>(place: Some, from: number, to: number): Some => ({
  ...place,
  ...pointIn(place, (from + to) / 2, 0),
  width: to - from,
});

/** The parts of a line that lie in one frame each. */
export function cutBy(frames: Place[], line: Place): Line[] {
  const { width, height } = line;
  const around = frames.filter((one) => Math.min(one.width, one.height) > 0.9 * height);
  const steps = Math.max(1, Math.round((8 * width) / height));
  const parts: { frame?: Place; from: number; to: number }[] = [];
  for (let step = 0; step < steps; step++) {
    const [from, to] = [(width * step) / steps - width / 2, (width * (step + 1)) / steps - width / 2];
    const frame = around.find((one) => within(one, pointIn(line, (from + to) / 2, 0)));
    const last = parts.at(-1);
    if (last && (!frame || last.frame === frame)) last.to = to;
    else if (last && !last.frame) Object.assign(last, { frame, to });
    else parts.push({ frame, from, to });
  }
  // A line that reaches over the edge of its cell has no words there.
  return parts.flatMap(({ frame, from, to }) =>
    parts.length > 1 && to - from < 0.6 * height ? [] : { ...partOf(line, from, to), frame },
  );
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
