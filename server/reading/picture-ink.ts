import { type Ink, type Line, type Place, partOf, pointIn, seenFrom, within } from './picture-frames';

function isInk({ data, width, height }: Ink, { x, y }: { x: number; y: number }) {
  const [column, row] = [Math.round(x), Math.round(y)];
  return column >= 0 && row >= 0 && column < width && row < height && data[row * width + column] !== 0;
}

/** How much of a line's height its letters take. */
const LETTERS = 0.8;
/** Where nothing stands along a place, from its beginning. */
export function emptyIn(ink: Ink, place: Place) {
  const half = (LETTERS * place.height) / 2;
  const isColumn = (step: number) => {
    for (let down = -half; down < half; down += 2)
      if (isInk(ink, pointIn(place, step - place.width / 2, down))) return true;
    return false;
  };
  const empty: { from: number; to: number }[] = [];
  for (let [step, from] = [0, 0]; step <= place.width; step++)
    if (step + 1 > place.width || isColumn(step)) {
      if (step > from) empty.push({ from, to: step });
      from = step + 1;
    }
  return empty;
}
export const widestIn = (ink: Ink, place: Place) =>
  emptyIn(ink, place).reduce((widest, one) => (one.to - one.from > widest.to - widest.from ? one : widest), {
    from: 0,
    to: 0,
  });

/** Of a row that cuts through letters, more than this is ink. */
const LEAST_INK = 0.01;
/** A line is so much higher than its letters, which at its ends reach so far, with so much room beside them. */
const [ROOM, WITHIN, BEYOND, MARGIN] = [1.2, 0.2, 0.45, 0.25];
/** The dot before an item stands so far from it, and so high, and is no wider than this. */
const [BEFORE, HIGH, SMALLEST, WIDEST] = [1.6, 0.35, 0.15, 0.5];
/** A line of words as large as its letters are: what tells where it stands overlooks a thin "1" at its beginning. */
export function fitted(ink: Ink, place: Line): Line {
  const [half, high] = [place.width / 2, place.height];
  const { frame } = place;
  // Of what is ruled, some ink stands over the edge.
  const inner = frame && { ...frame, width: frame.width - 4, height: frame.height - 4 };
  const isInside = (right: number, down: number) => !inner || within(inner, pointIn(place, right, down));
  const isDrawn = (right: number, down: number) =>
    isInk(ink, pointIn(place, right, down)) && isInside(right, down);
  /** No letter is so high. */
  const isRuled = (right: number) => {
    for (let down = -0.7 * high; down < 0.7 * high; down += 2) if (!isDrawn(right, down)) return false;
    return true;
  };
  const columns: number[] = [];
  for (let right = -half; right < half; right += 2) if (!isRuled(right)) columns.push(right);
  const isRow = (down: number) =>
    columns.filter((right) => isDrawn(right, down)).length > 2 * LEAST_INK * columns.length;
  const edge = (step: number) => {
    let down = step * WITHIN * high;
    while (Math.abs(down) < high && isRow(down)) down += step;
    return down;
  };
  const [top, bottom] = [edge(-1), edge(1)];
  const height = ROOM * (bottom - top);
  /** Where the dot before an item begins, or else the item itself. */
  const dotBefore = (edge: number) => {
    let size = 0;
    for (let at = edge - 2; at > edge - BEFORE * height; at--) {
      const isAt = (down: number) => isDrawn(at, (top + bottom) / 2 + down * height);
      if (isAt(-HIGH) || isAt(HIGH)) return edge;
      if ([-0.2, -0.1, 0, 0.1, 0.2].some(isAt)) size++;
      else if (size > SMALLEST * height && size < WIDEST * height) return at;
      else size = 0;
    }
    return edge;
  };
  const end = (side: number) => {
    let last = half - WITHIN * height;
    while (last > 0 && !isInside(side * last, 0)) last--;
    const most = half + height;
    for (let at = last; at < Math.min(last + BEYOND * height, most) && !isRuled(side * at); at++)
      for (let down = top; down < bottom; down += 2) if (isDrawn(side * at, down)) last = at;
    if (side < 0) last = -dotBefore(-last);
    let room = 0;
    while (room < MARGIN * height && isInside(side * (last + room), 0)) room++;
    return side * (last + room);
  };
  return { ...partOf({ ...place, ...pointIn(place, 0, (top + bottom) / 2) }, end(-1), end(1)), height };
}

/** Of some lines a part is found once more, and may reach further. */
const isPart = (one: Line, other: Line) => other.width > one.width && within(other, one);
const withParts = (all: Line[]) =>
  all.flatMap((place) => {
    if (all.some((other) => isPart(place, other))) return [];
    const parts = [place, ...all.filter((one) => isPart(one, place))];
    const ends = (side: number) => parts.map((one) => seenFrom(place, one).right + (side * one.width) / 2);
    return partOf(place, Math.min(...ends(-1)), Math.max(...ends(1)));
  });

/** What lies of a place on one side of a point. */
function upTo(point: { x: number; y: number }, place: Line, isBefore: boolean) {
  const [half, { right }] = [place.width / 2, seenFrom(place, point)];
  return isBefore ? partOf(place, -half, right) : partOf(place, right, half);
}
/** Places on one line of a page, none of which reaches into the next: one ends and the other begins where nothing stands. */
export function apart(ink: Ink, all: Line[]) {
  const places = withParts(all);
  for (const [at, place] of places.entries())
    for (const other of places.slice(at + 1)) {
      const { right, down } = seenFrom(place, other);
      const begin = Math.max(-place.width / 2, right - other.width / 2);
      const end = Math.min(place.width / 2, right + other.width / 2);
      if (begin >= end || Math.abs(down) > place.height / 2) continue;
      const widest = widestIn(ink, partOf(place, begin, end));
      const border = widest.to ? begin + (widest.from + widest.to) / 2 : (begin + end) / 2;
      const point = pointIn(place, border, 0);
      Object.assign(place, upTo(point, place, right > 0));
      Object.assign(other, upTo(point, other, right < 0));
    }
  return places;
}
