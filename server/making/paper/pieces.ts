import { type Line, plain } from './lines';
import { type Field, labelsIn, type Mark, markOf } from './marks';

/** Part of a line: words, an option, or what stands behind a label. */
export type Piece = {
  line: Line;
  isFirst: boolean;
  text: string;
  /** What counts it, and the text behind that. */
  mark?: Mark;
  /** Of an option. */
  letter?: string;
  isRight?: boolean;
  field?: Field;
};

const LETTERS = 'ABCDEFGHIJKLMNO';
const TICKED = String.raw`(?:(?<=^|\s\s)√\s?|√)?`;
/** "Passage A: 21. B" */
const NO_KEY = String.raw`(?!\s*\d{1,3}\s*[.．、:：)）—-]+\s*[A-O√×](?![A-Za-z]))`;
/** How papers mark their options: "(A)", "A.", "A" alone; where they have no letters, "①" or "1". */
const WAYS = [
  String.raw`(?<=^|\s|√)[(（[【]\s?([A-O])\s?[)）\]】](?!\s*\d{1,3}\s*[.．、)）])\s*[.．、]?\s*`,
  String.raw`(?<![A-Za-z(（[【]|[(（[【]\s)([A-Oa-h])\s?[.．、:：)）]\s*`,
  String.raw`(?<=^|[\s?？。)）√\u2060])(?<!\d\s?[.．、:：)）—-]\s*)([A-H])(?=[\s\d\p{Script=Han}“《]|$)\s*`,
  String.raw`(?<=^|\s)([①-⑧])\s*[.．、]?\s*`,
  String.raw`(?<=^|\s\s|\s(?=[2-4]\s))([1-4])\s+(?=\S)`,
].map((way) => new RegExp(TICKED + way + NO_KEY, 'gu'));
const [BARE, LEAST_LETTERED, COUNTED] = [2, 3, 4];
const letterOf = (sign: string) =>
  /\d/.test(sign)
    ? LETTERS[Number(sign) - 1]
    : /[①-⑧]/.test(sign)
      ? LETTERS[sign.charCodeAt(0) - 0x2460]
      : sign.toUpperCase();

type Sign = { place: number; from: number; to: number; letter: string; isTicked: boolean };
/** Options stand near each other. */
const MOST_BETWEEN = 12;

/** Letters in their turn, or each once where they stand in columns; none where two questions are mixed up. */
function inTurn(signs: Sign[], way: number) {
  const letters = signs.map(({ letter }) => letter);
  const isWhole = LETTERS.startsWith([...letters].sort().join(''));
  const isMixed = letters.some((letter, place) => letter === letters[place - 1]);
  const run: Sign[] = [];
  for (const sign of signs) if (isWhole || sign.letter === LETTERS[run.length]) run.push(sign);
  const least = way === COUNTED || (way === BARE && signs[0]?.from) ? LEAST_LETTERED : 2;
  // "从A、B、C、D四个选项中"
  const isNamed = run.some(({ place, to }, at) => run[at + 1]?.place === place && run[at + 1]?.from === to);
  return !isMixed && !isNamed && run.length >= least ? run : [];
}

/** The runs of letters that mark options in one way, between the labels of answers. */
function runsIn(lines: Line[], ends: number[], way: number, taken: Set<number>) {
  const runs: Sign[][] = [];
  let run: Sign[] = [];
  const close = () => {
    const whole = inTurn(run, way);
    if (whole.length) runs.push(whole);
    run = [];
  };
  for (const [place, { text }] of lines.entries()) {
    // "答案" above "A", "B" and "A"
    const isColumn = /^[A-H]$/.test(text) && /^[A-H]$/.test(lines[place + 1]?.text ?? '');
    if (isColumn || taken.has(place) || place - (run.at(-1)?.place ?? place) > MOST_BETWEEN) close();
    if (isColumn || taken.has(place)) continue;
    for (const { 0: sign, 1: letter = '', index } of text.matchAll(WAYS[way] as RegExp)) {
      if (index >= (ends[place] ?? 0)) break;
      const found = { place, from: index, to: index + sign.length, letter: letterOf(letter) ?? '' };
      if (found.letter === 'A' || (way === COUNTED && found.from === 0)) close();
      if (found.letter === 'A' || run.length) run.push({ ...found, isTicked: sign.startsWith('√') });
    }
    if ((ends[place] ?? 0) < text.length) close();
  }
  close();
  return runs;
}

const POINT = /^(?:[-*+•·○□☐◯]|\[ ?\])\s*/;
const JUDGED = /^(?:[-*+•·]\s*)?([√×])\s*(?![A-H]\s*[.．、)）])/;
const RIGHT =
  /[(（[【]\s*(?:正确(?:答案|选项)?|答案|对|√|correct(?: answer)?)\s*[)）\]】]\s*$|^√|√$|^\u2060/i;
const STRESSED = /^\u2060/;
/** "栈的特点是" */
const ASKED = /[?？]|_{2,}|＿|[(（]\s*[)）]|下列|哪|是$|的是[:：]$/;
/**
 * Points of which some are marked as right are options without letters, and statements where others are crossed. Bold
 * ones are right only where something is asked: notes stress what matters.
 */
function withLetters(lines: Line[]) {
  const paragraphs: Line[][] = [];
  for (const line of lines)
    if (line.isApart || line.isHeading || markOf(line.text)) paragraphs.push([line]);
    else paragraphs.at(-1)?.push(line);
  let isAsked = false;
  for (const [first, ...others] of paragraphs) {
    if (!first) continue;
    if (first.isHeading || markOf(first.text)) isAsked = false;
    const all = POINT.test(first.text) || JUDGED.test(first.text) ? [first, ...others] : others;
    if (all === others) isAsked ||= ASKED.test(first.text);
    const end = all.findIndex(({ text }) => labelsIn(text)[0]?.from === 0);
    const own = end < 0 ? all : all.slice(0, end);
    const words = own.map(({ text }) => text.replace(POINT, ''));
    const isCrossed = words.some((text) => text.startsWith('×')) && words.every((text) => JUDGED.test(text));
    const isOption =
      own.length > 1 &&
      words.some((text) => RIGHT.test(text) && (isAsked || !STRESSED.test(text))) &&
      (own.every(({ text }) => POINT.test(text)) || words.some((text) => JUDGED.test(text)));
    for (const [place, line] of isCrossed || isOption ? own.entries() : []) {
      const text = words[place] ?? '';
      const rest = text.replace(JUDGED, '');
      line.text = isCrossed
        ? `${place + 1}. ${rest}（${text[0]}）`
        : `${LETTERS[place]}. ${rest}${rest === text ? '' : ' √'}`;
    }
  }
}

/** The lines in pieces: each option and each labelled answer by itself. */
export function piecesOf(lines: Line[]): Piece[] {
  withLetters(lines);
  const labels = lines.map(({ text }) => labelsIn(text));
  const ends = lines.map(({ text }, place) => labels[place]?.[0]?.from ?? text.length);
  const signs = new Map<number, Sign[]>();
  let count = 0;
  for (const way of WAYS.keys()) {
    if (way > BARE && count) break;
    const runs = runsIn(lines, ends, way, new Set(signs.keys()));
    if (way > BARE && runs.length < 2) continue;
    count += runs.length;
    // The key names them in the same way.
    for (const line of way > BARE ? lines : []) line.text = lettered(line.text, way);
    for (const sign of runs.flat()) signs.set(sign.place, [...(signs.get(sign.place) ?? []), sign]);
  }
  return lines.flatMap((line, place) => cut(line, signs.get(place) ?? [], labels[place] ?? []));
}

const BRACKETED = /^[^()（）]*[)）]/;
function cut(line: Line, signs: Sign[], labels: ReturnType<typeof labelsIn>): Piece[] {
  const { text } = line;
  const first = signs[0]?.from === 0 ? undefined : markOf(text);
  const end = labels[0]?.from ?? text.length;
  const pieces: Piece[] = [];
  const add = (words: string, more: Partial<Piece> = {}) =>
    pieces.push({ line, isFirst: !pieces.length, text: words.trim(), ...more });
  const stem = text.slice(0, signs[0]?.from ?? end);
  const counted = first && { ...first, text: stem.slice(text.length - first.text.length).trim() };
  if (stem.trim()) add(stem, { mark: counted });
  for (const [place, { to, letter, isTicked }] of signs.entries()) {
    const words = text.slice(to, signs[place + 1]?.from ?? end).trim();
    const own = words.replace(RIGHT, '').trim();
    const isRight = isTicked || (own !== '' && own !== words);
    add(own || words, { letter, isRight });
  }
  for (const [place, { field, from, to }] of labels.entries()) {
    const told = text.slice(to, labels[place + 1]?.from);
    // "（答案：C）" within a question
    const within = /[(（]/.test(text[from - 1] ?? '') ? BRACKETED.exec(told)?.[0] : undefined;
    const isRight = field === 'chosen' && /回答正确/.test(told);
    add(plain(within?.slice(0, -1) ?? told), { field: isRight ? 'answer' : field });
    if (within && told.slice(within.length).trim()) add(told.slice(within.length));
  }
  return pieces;
}

const lettered = (text: string, way: number) =>
  way === COUNTED
    ? text.replace(
        /(?<=^|\s)(\d{1,3})\s*[-–—:：.．]\s*([1-4])(?=\s|$)/g,
        (_, number, sign) => `${number}. ${letterOf(sign)}`,
      )
    : text.replace(/(?<=[)）\d.．、:：]\s*)[①-⑧]+/g, (signs) => Array.from(signs, letterOf).join(''));
