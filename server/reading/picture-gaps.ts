import type { Cv } from './open-cv';
import { type Ink, type Line, lyingBy, type Place, partOf, pointIn, seenFrom } from './picture-frames';
import { widestIn } from './picture-ink';

/** How far below the middle of a line gaps are drawn, in its heights; letters like "y" reach below them. */
const [HIGHEST, LOWEST] = [0.15, 0.75];
/** A gap as it would stand in a line of words or beside it, as a word. */
export function gapBy(words: Place, gap: Place): Place | undefined {
  const { right, down } = seenFrom(words, gap);
  const isOn = down > HIGHEST * words.height && down < LOWEST * words.height;
  const isBeside = Math.abs(right) < (words.width + gap.width) / 2 + words.height;
  return isOn && isBeside ? { ...words, ...pointIn(words, right, 0), width: gap.width } : undefined;
}

/** By letters, a printed line is broken off for so long, and goes on so much higher or lower, in their heights. */
const [BREAK, ASIDE] = [3, 0.3];
/** Fewer lines from edge to edge make no ruled paper. */
const LEAST_RULED = 3;
/** On ruled paper, lines go on from edge to edge, whatever is written on them: what reaches to these edges is no gap. */
function withoutRuled(lines: Place[], words: Place[], height: number) {
  const page = { ...(words[0] as Place), x: 0, y: 0 };
  const beginOf = (one: Place) => seenFrom(page, one).right - one.width / 2;
  const endOf = (one: Place) => beginOf(one) + one.width;
  const rows: { last: Place; from: number; to: number }[] = [];
  for (const last of lines.toSorted((one, other) => beginOf(one) - beginOf(other))) {
    const before = rows.find((row) => {
      const { right, down } = seenFrom(row.last, pointIn(last, -last.width / 2, 0));
      return Math.abs(right - row.last.width / 2) < BREAK * height && Math.abs(down) < ASIDE * height;
    });
    const to = endOf(last);
    if (before) Object.assign(before, { last, to });
    else rows.push({ last, from: beginOf(last), to });
  }
  const [first, last] = [Math.min(...words.map(beginOf)), Math.max(...words.map(endOf))];
  // Words seem to begin a little earlier where a line runs below them.
  const ruled = rows.filter(({ from, to }) => from < first + height / 2 && to > last);
  if (ruled.length < LEAST_RULED) return lines;
  const left = Math.max(...ruled.map(({ from }) => from)) + height;
  const right = Math.min(...ruled.map(({ to }) => to)) - height;
  return lines.filter((one) => beginOf(one) > left && endOf(one) < right);
}

/** Parts the strokes of letters from each other, and no printed line. */
const SHORT = 24;
/** The printed lines on which nothing stands among these words, to write there. They are taken out of the ink. */
export function gapsIn(cv: Cv, ink: Ink, words: Place[]): Place[] {
  const byHeight = words.toSorted((one, other) => one.height - other.height);
  const { turn, height } = byHeight[words.length >> 1] as Place;
  const isAcross = Math.abs(Math.cos((turn * Math.PI) / 180)) > 0.7;
  const [order, shapes] = [new cv.Mat(), new cv.MatVector()];
  const long = new cv.Mat(ink.height, ink.width, cv.CV_8U);
  const stroke = cv.Mat.ones(isAcross ? 1 : SHORT, isAcross ? SHORT : 1, cv.CV_8U);
  try {
    long.data.set(ink.data);
    cv.morphologyEx(long, long, cv.MORPH_OPEN, stroke);
    cv.findContours(long, shapes, order, cv.RETR_EXTERNAL, cv.CHAIN_APPROX_SIMPLE);
    const lines = Array.from({ length: Number(shapes.size()) }, (_, at): Place => {
      const shape = shapes.get(at);
      const { center, size, angle } = cv.minAreaRect(shape);
      shape.delete();
      return lyingBy(turn, { ...center, ...size, turn: angle });
    }).filter((line) => line.width > 1.2 * height);
    return withoutRuled(lines, words, height).flatMap((line) => {
      const above = { ...line, ...pointIn(line, 0, -0.5 * height), height: 0.7 * height };
      const { from, to } = widestIn(ink, above);
      // The letters beside it may touch the line, but none stand on it.
      if (to - from < Math.max(1.2 * height, line.width - 2 * height)) return [];
      const gap = partOf(line, from - line.width / 2, to - line.width / 2);
      if (!words.some((one) => gapBy(one, gap))) return [];
      for (let right = -gap.width / 2; right < gap.width / 2; right++)
        for (let down = -line.height; down < line.height; down++) {
          const { x, y } = pointIn(gap, right, down);
          ink.data[Math.round(y) * ink.width + Math.round(x)] = 0;
        }
      return gap;
    });
  } finally {
    for (const thing of [long, order, shapes, stroke]) thing.delete();
  }
}

/** A line of words without the gaps in it. */
export function withoutGaps(words: Line, all: Place[]): Line[] {
  let parts = [{ from: -words.width / 2, to: words.width / 2 }];
  for (const gap of all.flatMap((one) => gapBy(words, one) ?? [])) {
    const { right } = seenFrom(words, gap);
    const [begin, end] = [right - gap.width / 2, right + gap.width / 2];
    parts = parts.flatMap(({ from, to }) => [
      { from, to: Math.min(to, begin) },
      { from: Math.max(from, end), to },
    ]);
  }
  return parts.flatMap(({ from, to }) => (to - from > words.height / 2 ? partOf(words, from, to) : []));
}
