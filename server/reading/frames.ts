import { OPS, type PDFPageProxy, Util } from 'pdfjs-dist/legacy/build/pdf.mjs';

type Drawn = Awaited<ReturnType<PDFPageProxy['getOperatorList']>>;
type Item = Awaited<ReturnType<PDFPageProxy['getTextContent']>>['items'][number];
type Words = Extract<Item, { str: string }>;
/** What is ruled around words, as around a cell of a table. */
export type Frame = { left: number; right: number; top: number; bottom: number };

/** A straight line across a page or down it: at which height or how far in, and from where to where. */
type Rule = { at: number; from: number; to: number };

/** Rules that meet may leave so much room, and so may frames side by side, in points. No letter is smaller. */
export const NEAR = 5;
/** Shorter ones are the ends of thick lines, and thick lines have two edges. */
const [SHORTEST, THICK] = [5, 1.5];
/** Only drawings have more. */
const MOST = 20_000;
/** The steps of a path, and how many numbers follow each of them. */
const [MOVE, LINE, CLOSE] = [0, 1, 3];
const NUMBERS = [2, 2, 6, 0, 4];

/** All that is drawn straight across and down: lines, thin boxes, and the edges of coloured ones. */
function rulesIn({ fnArray, argsArray }: Drawn) {
  const [across, down]: [Rule[], Rule[]] = [[], []];
  const outer: number[][] = [];
  let place = [1, 0, 0, 1, 0, 0];
  function add(start: number[], end: number[]) {
    const [[x = 0, y = 0], [toX = 0, toY = 0]] = [[...start], [...end]];
    if (Math.abs(y - toY) < 0.5) across.push({ at: y, from: Math.min(x, toX), to: Math.max(x, toX) });
    else if (Math.abs(x - toX) < 0.5) down.push({ at: x, from: Math.min(y, toY), to: Math.max(y, toY) });
  }
  function follow(path: ArrayLike<number>) {
    let [begun, last]: number[][] = [[], []];
    for (let next = 0; next < path.length; ) {
      const step = path[next] ?? 0;
      const end = next + 1 + (NUMBERS[step] ?? 0);
      const point = step === CLOSE ? [...(begun ?? [])] : [path[end - 2] ?? 0, path[end - 1] ?? 0];
      if (step !== CLOSE) Util.applyTransform(point, place);
      if (step === MOVE) begun = point;
      else if ((step === LINE || step === CLOSE) && last) add(last, point);
      last = point;
      next = end;
    }
  }
  for (const [order, drawn] of fnArray.entries()) {
    const told = argsArray[order];
    if (drawn === OPS.save || drawn === OPS.paintFormXObjectBegin) outer.push(place);
    if (drawn === OPS.restore || drawn === OPS.paintFormXObjectEnd) place = outer.pop() ?? place;
    if (drawn === OPS.transform) place = Util.transform(place, told);
    if (drawn === OPS.paintFormXObjectBegin && told[0]) place = Util.transform(place, told[0]);
    // What only cuts off others isn't seen.
    if (drawn === OPS.constructPath && told[0] !== OPS.endPath && told[1][0]?.length) follow(told[1][0]);
    if (across.length + down.length > MOST) return { across: [], down: [] };
  }
  return { across: whole(across), down: whole(down) };
}

/** Many programs rule each cell by itself. */
function whole(rules: Rule[]) {
  const lines: Rule[][] = [];
  for (const rule of rules.filter(({ from, to }) => to - from > SHORTEST).sort((a, b) => a.at - b.at)) {
    const line = lines.at(-1);
    if (line?.[0] && rule.at - line[0].at < THICK) line.push(rule);
    else lines.push([rule]);
  }
  return lines.flatMap((line) => {
    const joined: Rule[] = [];
    for (const rule of line.sort((a, b) => a.from - b.from)) {
      const last = joined.at(-1);
      if (last && rule.from < last.to + NEAR) last.to = Math.max(last.to, rule.to);
      else joined.push({ ...rule });
    }
    return joined;
  });
}

const covers = ({ from, to }: Rule, start: number, end = start) => from < start + NEAR && to > end - NEAR;

/** Finds what is ruled around a place on a page. Tables may be open on the left and on the right. */
function framesIn(drawn: Drawn) {
  const { across, down } = rulesIn(drawn);
  const known = new Map<string, Frame>();
  return (x: number, y: number): Frame | undefined => {
    const beside = down.filter((rule) => rule.from < y && rule.to > y);
    const [left, right] = [beside.findLast(({ at }) => at <= x), beside.find(({ at }) => at > x)];
    if (!left && !right) return;
    const wide = across.filter((rule) => covers(rule, left?.at ?? x, right?.at ?? x));
    const [bottom, top] = [wide.findLast(({ at }) => at <= y), wide.find(({ at }) => at > y)];
    if (!bottom || !top || ![left, right].every((rule) => !rule || covers(rule, bottom.at, top.at))) return;
    const frame = {
      left: left?.at ?? Math.max(top.from, bottom.from),
      right: right?.at ?? Math.min(top.to, bottom.to),
      top: top.at,
      bottom: bottom.at,
    };
    const name = Object.values(frame).join(' ');
    if (!known.has(name)) known.set(name, frame);
    return known.get(name);
  };
}

/** Whether words stand apart, as in cells. What else a page shows takes longer to tell. */
const areApart = (words: Words[]) =>
  words.some(({ str, transform: [, , , , left, y] }, order) => {
    const { width = 0, height = 0, transform = [] } = words[order - 1] ?? {};
    const isBeside = y > transform[5] - height / 2 && left > transform[4] + width + height / 4;
    return isBeside || /\p{Script=Han} +\p{Script=Han}/u.test(str);
  });

const WIDE = /[\u2e80-\uffff]/g;
const widthOf = (text: string) => text.length + (text.match(WIDE)?.length ?? 0);

/** Words by themselves: those that stand close to each other are told as one, though they may stand in two cells. */
function partsOf(item: Words): Words[] {
  const unit = item.width / (widthOf(item.str) || 1);
  const [a, b, c, d, left, y] = item.transform;
  const parts = item.str.split(/(?<= )(?=\S)/);
  let from = left;
  return parts.map((str, order) => {
    const transform = [a, b, c, d, from, y];
    const width = unit * widthOf(str);
    from += width;
    return { ...item, str, width, transform, hasEOL: item.hasEOL && order === parts.length - 1 };
  });
}

/** What goes on without a space may run over the edge of its cell. */
const isOfOneWord = (one: Words, { transform: [, , , , left, y], height }: Words) =>
  one.transform[5] === y &&
  !one.str.endsWith(' ') &&
  Math.abs(left - one.transform[4] - one.width) < height / 10;

/** The words of a page, each with what is ruled around it. */
export async function framed(page: PDFPageProxy, items: Item[]): Promise<(Words & { frame?: Frame })[]> {
  const words = items.flatMap((item) => ('str' in item ? item : []));
  if (!areApart(words.filter(({ str }) => str.trim()))) return words;
  const frameAt = framesIn(await page.getOperatorList());
  let last: (Words & { frame?: Frame }) | undefined;
  return words.flatMap((item) => {
    const parts = partsOf(item).map((part) => {
      const { str, width, height, transform } = part;
      if (!str.trim()) return { ...part, frame: last?.frame };
      const frame =
        last && isOfOneWord(last, part)
          ? last.frame
          : frameAt(transform[4] + width / 2, transform[5] + height / 3);
      last = { ...part, frame };
      return last;
    });
    const frame = parts[0]?.frame;
    return parts.every((part) => part.frame === frame) ? { ...item, frame } : parts;
  });
}
