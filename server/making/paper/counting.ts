import { grouped } from '@/lib/grouped';
import { HEADING } from './headings';
import { DEMANDS, KIND, type Mark, SIGNED } from './marks';
import type { Piece } from './pieces';

/** What asks: "？", "____", "（ ）" */
const ASKS = /[?？]|_{2,}|＿|[(（]\s*[)）]/;
/** "（√）", "（B）" behind a statement, or what ends it: "宗旨是（为人民服务）。" */
const JUDGED = new RegExp(
  `(?:[(（]\\s*${SIGNED}\\s*|[是为叫作称于在有即][(（][^()（）]{2,40})[)）][.。]?$`,
  'm',
);
/** "计算题" */
const OF_KIND = new RegExp(`^${KIND}题?\\s*(?:[(（]|$)`);
/** So many ways of counting are tried, and so many pieces looked at to see what is asked. */
const [MOST_WAYS, MOST_PIECES] = [8, 80];

type Start = Mark & { at: number; asks: number };

export const wordsOf = (pieces: Piece[]) =>
  pieces.flatMap(({ letter, text }) => (letter || !text ? [] : text)).join('\n');
export const isPart = (piece?: Piece) => Boolean(piece?.letter || piece?.field);

/** How surely these lines ask something: 2 a choice, 1 anything else, -1 more than one choice. */
function askingOf(pieces: Piece[]) {
  const end = pieces.findIndex(({ field }) => field);
  const asked = end < 0 ? pieces : pieces.slice(0, end);
  const choices = asked.filter(({ letter }) => letter === 'A').length;
  if (choices) return choices > 1 ? -1 : 2;
  const words = wordsOf(asked.map(({ mark, ...piece }) => ({ ...piece, text: mark?.text ?? piece.text })));
  const isAsked = ASKS.test(words) || DEMANDS.test(words) || JUDGED.test(words);
  return isAsked || (words && pieces.some(({ field }) => field === 'answer')) ? 1 : 0;
}

/** Where nothing is numbered: whatever stands below an empty line, an answer or the last option. */
const unnumbered = (pieces: Piece[]) =>
  pieces.flatMap((piece, at) =>
    piece.isFirst && !isPart(piece) && (piece.line.isApart || !at || isPart(pieces[at - 1]))
      ? { shape: '', number: Number.NaN, before: '', text: piece.text, at, asks: 0 }
      : [],
  );

/** The outermost numbers that count questions, as surely as any others do, and may go on from those above. */
export function startsIn(pieces: Piece[], above = 0): Start[] {
  const marks = pieces.flatMap(({ mark }, at) =>
    mark && !isHeading(pieces, at) ? { ...mark, at, asks: 0 } : [],
  );
  const ways = [...grouped(marks, ({ shape }) => shape).values()]
    .sort((one, other) => other.length - one.length)
    .slice(0, MOST_WAYS);
  const counted = [...ways, unnumbered(pieces)].map((starts) => {
    const [first] = starts;
    const isBank =
      first?.shape && pieces.slice(0, Math.min(first.at, MOST_PIECES)).some(({ letter }) => letter);
    for (const [place, start] of starts.entries()) {
      const end = Math.min(starts[place + 1]?.at ?? pieces.length, start.at + MOST_PIECES);
      start.asks = isBank ? 1 : askingOf(pieces.slice(start.at, end));
    }
    const inTurn = starts.filter(
      ({ number }, at) => number === (starts[at - 1]?.number ?? (number > 1 ? above : 0)) + 1,
    );
    const asked = starts.reduce((sum, { asks }) => sum + asks, 0);
    const worth = asked + inTurn.length / (asked ? 4 : 100);
    // An empty line, or a point, parts more than questions.
    const isCounted = starts.some(({ number }) => number);
    const choices = starts.filter(({ asks }) => asks === 2).length;
    return { starts, isCounted, choices, worth: isCounted ? worth : worth / 3 };
  });
  const best = counted.reduce((most, one) => (one.worth > most.worth ? one : most));
  const outer = counted.find(
    ({ starts, isCounted, choices, worth }) =>
      isCounted &&
      choices >= best.choices &&
      worth &&
      (starts[0]?.number === above + 1 || worth * 3 >= best.worth) &&
      (starts[0]?.at ?? 0) < (best.starts[0]?.at ?? 0),
  );
  return best.worth ? accepted((outer ?? best).starts) : [];
}

/** Numbers come in their turn, and others only where something is asked: an answer has its own points. */
function accepted(starts: Start[]) {
  const done: Start[] = [];
  for (const [at, start] of starts.entries()) {
    const { shape, number, asks } = start;
    const last = done.at(-1)?.number ?? 0;
    const comes = () =>
      starts.slice(at + 1, at + MOST_PIECES).some((one) => one.number === number && one.asks);
    if (
      (shape && Number.isNaN(number)) ||
      (asks ? number === 1 || !(number <= last) : (!done.length || number === last + 1) && !comes())
    )
      done.push(start);
  }
  return done;
}

/** "一、积累与运用", but not "一、什么是氧化？" */
export function isHeading(pieces: Piece[], at: number) {
  const { line, mark, text } = pieces[at] as Piece;
  const words = mark?.text ?? '';
  const isAsked = ASKS.test(text) || (DEMANDS.test(words) && !OF_KIND.test(words));
  return HEADING.test(line.text) && !isPart(pieces[at + 1]) && !isAsked;
}
