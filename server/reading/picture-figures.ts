import { plainLetters } from './characters';
import { type DrawnFigure, LONGEST_BEFORE } from './figure';
import type { Frame } from './frames';
import type { Cv } from './open-cv';
import { type Ink, type Place, pointIn, seenFrom, type Words, within } from './picture-frames';
import { linesOf, pageOf } from './picture-lines';

/** No figure is smaller, in heights of a line, and what is nearer to something else is one with it. */
const [LEAST, NEAR] = [2.2, 0.5];
/** None says more, in letters and by its area: that is a text with a line around it. */
const [MOST_LETTERS, MOST_COVERED] = [60, 0.3];
/** A line by itself, as on ruled paper or below the head of a page, is longer, and draws nothing. */
const LONGEST_STROKE = 8;
/** So many cells with words are a table. */
const LEAST_CELLS = 4;
/** What is written beside an axis belongs to the drawing, and is short. */
const [BESIDE, LONGEST_LABEL] = [0.9, 5];
const COUNTS = /^(?:[A-H][.．、]\s*\S|\d+[.．、])/;
/** An option that is drawn has room behind its letter. */
const [OPTION, BEHIND_OPTION] = [/^[A-H][.．、]$/, 3];
/** The question that a picture stands beside begins no further down it. */
const BEGINS = 1 / 3;
/** Further than any line of the same column. */
const APART = 10_000;

type Box = { left: number; right: number; top: number; bottom: number };
const overlap = (one: Box, other: Box) => ({
  across: Math.min(one.right, other.right) - Math.max(one.left, other.left),
  down: Math.min(one.bottom, other.bottom) - Math.max(one.top, other.top),
});
const around = (one: Box, other: Box): Box => ({
  left: Math.min(one.left, other.left),
  right: Math.max(one.right, other.right),
  top: Math.min(one.top, other.top),
  bottom: Math.max(one.bottom, other.bottom),
});
/** Further from each other they stand in two columns. */
const MOST_BETWEEN = 8;
/** What is left free around a figure, on each side twice. */
const ROOM = 0.4;
const heightOf = ({ top, bottom }: Box) => bottom - top;

/**
 * What is drawn among the words of a page. `written` is where anything is written, whether or not it was read;
 * `isInOrder`: they come as somebody reads them.
 */
export function figuresAmong(
  cv: Cv,
  { ink, frames }: Drawn,
  words: Words[],
  { written = words, isInOrder = false }: { written?: Place[]; isInOrder?: boolean } = {},
) {
  const [first] = words;
  if (!first) return [];
  const page = { x: 0, y: 0, width: 0, height: 0, turn: first.turn };
  const heights = words.map(({ height }) => height).sort((one, other) => one - other);
  const line = heights[heights.length >> 1] ?? 1;
  const boxOf = (place: Place): Box => {
    const { right, down } = seenFrom(page, place);
    const [half, high] = [place.width / 2, place.height / 2];
    return { left: right - half, right: right + half, top: down - high, bottom: down + high };
  };
  const placeOf = ({ left, right, top, bottom }: Box): Place => ({
    ...pointIn(page, (left + right) / 2, (top + bottom) / 2),
    width: right - left,
    height: bottom - top,
    turn: page.turn,
  });

  const isText = (box: Box) => {
    const place = placeOf(box);
    const inside = words.filter((one) => within(place, one));
    const cells = frames.filter((one) => within(place, one));
    const filled = cells.filter((cell) => inside.some((one) => within(cell, one)));
    const isTable = filled.length >= LEAST_CELLS && 2 * filled.length >= cells.length;
    const letters = inside.reduce((sum, { text }) => sum + plainLetters(text).length, 0);
    const covered = inside.reduce((sum, { width, height }) => sum + width * height, 0);
    return isTable || letters > MOST_LETTERS || covered > MOST_COVERED * place.width * place.height;
  };
  /** There lies what the page lies on. */
  function isAtEdge({ left, right, top, bottom }: Box) {
    const corners = [left, right].flatMap((across) =>
      [top, bottom].map((down) => pointIn(page, across, down)),
    );
    return corners.some(({ x, y }) => Math.min(x, y, ink.width - x, ink.height - y) < near);
  }
  /** Parts that stand so near to each other are one drawing. */
  function joined(parts: Box[], areOne: (one: Box, other: Box) => boolean) {
    const whole: Box[] = [];
    for (let box of parts) {
      const isOther = (one: Box) => areOne(one, box) && !isText(around(one, box));
      for (let at = whole.findIndex(isOther); at >= 0; at = whole.findIndex(isOther))
        box = around(box, whole.splice(at, 1)[0] as Box);
      whole.push(box);
    }
    return whole;
  }
  const near = NEAR * line;
  const parts = drawnIn(cv, ink, written, Math.round(near))
    .map((points): Box => {
      const seen = points.map((point) => seenFrom(page, point));
      const [across, down] = [seen.map(({ right }) => right), seen.map(({ down }) => down)];
      const [left, top] = [Math.min(...across) + near / 2, Math.min(...down) + near / 2];
      return { left, top, right: Math.max(...across) - near / 2, bottom: Math.max(...down) - near / 2 };
    })
    .filter((box) => {
      const [high, wide] = [heightOf(box), box.right - box.left];
      const isStroke = high < near && wide > LONGEST_STROKE * line;
      return Math.max(high, wide) > near && !isStroke && !isText(box);
    });
  const drawings = joined(parts, (one, other) => {
    const { across, down } = overlap(one, other);
    return Math.min(across, down) > -line;
  }).filter((box) => Math.min(heightOf(box), box.right - box.left) > LEAST * line && !isAtEdge(box));
  // Those side by side are shown together.
  const boxes = joined(drawings, (one, other) => {
    const { across, down } = overlap(one, other);
    return across > -MOST_BETWEEN * line && 2 * down > Math.min(heightOf(one), heightOf(other));
  }).sort((one, other) => one.top - other.top);

  const isLabel = (box: Box, { text, ...place }: Words) => {
    const near = overlap(box, boxOf(place));
    const room = OPTION.test(text) ? BEHIND_OPTION : BESIDE;
    const isNear = near.across > -room * line && near.down > -BESIDE * line;
    return isNear && plainLetters(text).length <= LONGEST_LABEL && !COUNTS.test(text);
  };
  const found = boxes.map((box) => {
    const labels = words.filter((one) => isLabel(box, one));
    return { labels, drawn: box, whole: labels.map(boxOf).reduce(around, box) };
  });
  const others = words.filter((one) => !found.some(({ labels }) => labels.includes(one)));
  /** With some room around it, as far as nothing else is written there. */
  const withRoom = (box: Box) => {
    const wide = { ...box };
    const isFree = (one: Words) => Math.min(...Object.values(overlap(wide, boxOf(one)))) < 0;
    for (const side of ['left', 'top', 'right', 'bottom', 'left', 'top', 'right', 'bottom'] as const) {
      const before = wide[side];
      wide[side] += (/left|top/.test(side) ? -ROOM : ROOM) * line;
      if (!others.every(isFree)) wide[side] = before;
    }
    return wide;
  };
  const { onPage } = pageOf(others);
  const lines = !found.length
    ? []
    : isInOrder
      ? others.map((one) => ({ text: one.text, ...onPage(one) }))
      : linesOf(others).map(({ text, left, right, y, size }) => ({
          text,
          left,
          right,
          top: y + size / 2,
          bottom: y - size / 2,
        }));
  return found.map(
    ({ labels, drawn, whole }): DrawnFigure => ({
      before: lettersBefore(lines, onPage(placeOf(drawn))),
      words: labels.flatMap((one) => (OPTION.test(one.text) ? [] : plainLetters(one.text))),
      place: placeOf(withRoom(whole)),
    }),
  );
}

/** What is read before a figure: in its column, which goes on from line to line, down to where it begins. */
function lettersBefore(lines: (Frame & { text: string })[], { left, right, top, bottom }: Frame) {
  const farFrom = (one: Frame) =>
    Math.max(one.bottom - top, bottom - one.top, 0) + (one.left > right || one.right < left ? APART : 0);
  const near = lines.reduce((best, one, at) => (farFrom(one) < farFrom(lines[best] as Frame) ? at : best), 0);
  const goesOn = (at: number) => {
    const [line, next] = [lines[at], lines[at + 1]];
    return !!line && !!next && next.bottom < line.top;
  };
  let last = near;
  while (goesOn(last)) last++;
  const begins = top - BEGINS * (top - bottom);
  const isAbove = (at: number) => {
    const line = lines[at];
    return !!line && (line.top + line.bottom) / 2 > begins;
  };
  while (last >= 0 && !isAbove(last) && (last > near || goesOn(last - 1))) last--;
  if (!isAbove(last)) last--;
  return plainLetters(
    lines
      .slice(0, last + 1)
      .map(({ text }) => text)
      .join(''),
  ).slice(-LONGEST_BEFORE);
}

export type Drawn = { ink: Ink; frames: Place[] };

/** The outlines of whatever stands together on a page, but for what is written. */
function drawnIn(cv: Cv, ink: Ink, written: Place[], side: number) {
  const [left, order, shapes] = [
    new cv.Mat(ink.height, ink.width, cv.CV_8U),
    new cv.Mat(),
    new cv.MatVector(),
  ];
  const near = cv.Mat.ones(side, side, cv.CV_8U);
  try {
    left.data.set(ink.data);
    for (const place of written)
      for (let right = -place.width / 2; right < place.width / 2; right++)
        for (let down = -place.height / 2; down < place.height / 2; down++) {
          const { x, y } = pointIn(place, right, down);
          left.data[Math.round(y) * ink.width + Math.round(x)] = 0;
        }
    cv.dilate(left, left, near);
    cv.findContours(left, shapes, order, cv.RETR_CCOMP, cv.CHAIN_APPROX_SIMPLE);
    return Array.from({ length: Number(shapes.size()) }, (_, at) => {
      const shape = shapes.get(at);
      const { data32S } = shape;
      const isHole = (order.data32S[4 * at + 3] ?? -1) >= 0;
      const points = Array.from({ length: isHole ? 0 : data32S.length / 2 }, (_, point) => ({
        x: data32S[2 * point] ?? 0,
        y: data32S[2 * point + 1] ?? 0,
      }));
      shape.delete();
      return points;
    }).filter(({ length }) => length);
  } finally {
    for (const thing of [left, order, shapes, near]) thing.delete();
  }
}
