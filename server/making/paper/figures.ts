import { plainLetters } from '../../reading/characters';
import type { PlacedFigure } from '../../reading/figure';
import type { Asked, Printed } from './asked';
import { isPageNumber } from './lines';
import { FIGURE, LETTERS } from './marks';

/**
 * While a paper is read, a sign that no text holds stands on a line of its own for each picture: for large ones, for
 * small ones, which only options are, and for the parts of one that shows all options.
 */
const [LARGE, SMALL, PART] = [0x10f000, 0x10f400, 0x10f800];
const ALL = new RegExp(FIGURE, 'gu');
const [WITH_ROOM, LETTER] = [new RegExp(`\\s*${FIGURE}`, 'gu'), /[\p{L}\p{N}]/gu];
const allSigns = (text?: string | null): string[] => text?.match(ALL) ?? [];
export const figureSigns = (text?: string | null) =>
  allSigns(text).filter((sign) => sign < String.fromCodePoint(SMALL));
export const withoutFigures = (text: string) => text.replace(WITH_ROOM, '');

/** So many letters surely stand there only once; fewer may, where the text was read in another order. */
const TELLING = [40, 16, 8];
/** A line goes on to the next of its options: "A.   B.   C.   D." */
const REST = /(?:(?!\s*(?<![A-Za-z])[A-H]\s*[.．、:：)）])[^\n])*/y;
/**
 * "A.  B.  C.  D." below as many pictures, or below one that shows all of them. A letter may be lost, and what stands
 * behind them is no part of the last one.
 */
const DRAWN_OPTIONS = new RegExp(
  `((?:\\n${FIGURE})+)\\n((?:\\s*[A-H]\\s*[.．]){3,}|\\s*A\\s*B(?:\\s*[C-H])+[^\\S\\n]*(?=\\n))[^\\S\\n]*\\n?`,
  'gu',
);
const withDrawnOptions = (text: string) =>
  text.replace(DRAWN_OPTIONS, (_, above: string, signs: string) => {
    const labels = LETTERS.slice(0, LETTERS.indexOf(/[A-H](?=[^A-H]*$)/.exec(signs)?.[0] ?? '') + 1);
    const figures = allSigns(above);
    const isEach = figures.length === labels.length;
    const options = [...labels].map(
      (label, at) => `${label}. ${isEach ? figures[at] : String.fromCodePoint(PART + at)}`,
    );
    return `${isEach ? '' : above}\n${options.join('\n')}\n`;
  });

/** Where the line begins in which this place lies, and where it ends. */
const startOf = (text: string, at: number) => text.lastIndexOf('\n', at - 1) + 1;
const endOf = (text: string, at: number) => at + (/^.*/.exec(text.slice(at))?.[0].length ?? 0);

/** Letters that count options. */
const LETTERED = /^\s*A[\s.．]*B/;
/** Where the lines end that only say what is written in a picture. */
function endOfLabels(text: string, from: number, words: string[]): number {
  const line = text.slice(from + 1, endOf(text, from + 1));
  const areLabels =
    text[from] === '\n' &&
    plainLetters(line) !== '' &&
    !LETTERED.test(line) &&
    line.split(/\s+/).every((word) => ['', ...words].includes(plainLetters(word)));
  return areLabels ? endOfLabels(text, from + 1 + line.length, words) : from;
}

/** Finds the places behind letters, one after the other. */
function finderIn(text: string) {
  const ends: number[] = [];
  let letters = '';
  for (const { 0: sign, index } of text.matchAll(LETTER)) {
    const own = plainLetters(sign);
    letters += own;
    for (let at = 0; at < own.length; at++) ends.push(index + sign.length);
  }
  let last = 0;
  return (before: string) => {
    const telling = TELLING.map((length) => before.slice(-length)).find((one) => letters.includes(one));
    if (!telling) return before ? undefined : 0;
    const next = letters.indexOf(telling, Math.max(0, last - telling.length));
    last = (next < 0 ? letters.indexOf(telling) : next) + telling.length;
    REST.lastIndex = ends[last - 1] ?? 0;
    REST.exec(text);
    return REST.lastIndex;
  };
}

/** A text with the sign of each picture below the line that stands before it. What is written in a picture goes. */
export function withFigures(printed: string, figures: PlacedFigure[]) {
  if (!figures.length) return printed;
  const text = `\n${printed}`;
  const find = finderIn(text);
  const changes = figures.flatMap(({ before, words = [], isSmall }, figure) => {
    let from = find(before);
    if (from === undefined) return [];
    // The foot of a page stands between a question and its picture on the next one.
    while (from > 0 && isPageNumber(text.slice(startOf(text, from), from))) from = startOf(text, from) - 1;
    const to = endOfLabels(text, from, words);
    const sign = `\n${String.fromCodePoint((isSmall ? SMALL : LARGE) + figure)}`;
    if (from) return { from, to, sign };
    // What stands above all words belongs to the first of them.
    const first = endOf(text, to + 1);
    return [
      { from, to, sign: '' },
      { from: first, to: first, sign },
    ];
  });
  let [whole, done] = ['', 0];
  const upTo = (to?: number) => text.slice(done, to).replace(/^[^\S\n]*(?=\S)/, '\n');
  for (const { from, to, sign } of changes.sort((one, other) => one.from - other.from)) {
    whole += upTo(from).trimEnd() + sign;
    done = Math.max(done, to);
  }
  return withDrawnOptions(whole + upTo()).slice(1);
}

/** Nobody can answer such a question without its picture. "如图书馆", "以下图形" and "流程图中" speak of none. */
const ASKS_TO_LOOK = new RegExp(
  [
    '(?:如|[据由从看读识观察]|(?<!以)[下上]|[左右该此附题])(?:列|面|边|方|侧|述)?图(?![书像象案形标腾画文纸例灵])',
    String.raw`(?<!(?![在从由据则和与若当幅张两])[\p{L}\d])图(?:中|示|[甲乙丙丁①-⑨]|\s?\d)`,
    String.raw`\b(?:diagram|figure|graph|chart|map|picture|illustration)s? (?:below|above|shows?|shown|\d)`,
    String.raw`\b(?:in|on|from) the (?:diagram|figure|graph|chart)\b`,
  ].join('|'),
  'iu',
);
export const asksToLook = (text: string) => ASKS_TO_LOOK.test(text);
/** What is to be looked at may be a table, code, or written in signs: "下图为食物链：草→兔→狐". */
const IS_WRITTEN = /\t|→|^\s*(?:\||```)/m;

/** Gives questions the pictures that stand in their words. One behind a question that needs none may be the next one's. */
export function giveFigures(asked: Asked[]) {
  let last: Asked | undefined;
  let free: string[] = [];
  for (const one of asked) {
    const { options, text, stem, answers, explanations } = one;
    const areDrawn = options.length > 1 && options.every((option) => allSigns(option.text).length);
    const behind = areDrawn ? [] : options.flatMap((option) => figureSigns(option.text));
    const below = answers.flatMap(figureSigns);
    one.figures = [...figureSigns(text), ...figureSigns(stem), ...behind];
    one.explained = explanations.flatMap(figureSigns);
    one.isPictured = areDrawn || ((one.isPictured || asksToLook(stem)) && !IS_WRITTEN.test(text + stem));
    // What stands below an answer explains it, unless the question has no other.
    if (!one.isPictured || areDrawn || one.figures.length) one.explained.unshift(...below);
    else if (below.length) one.figures = below;
    else if (last && free.length) {
      one.figures = free;
      last.figures = last.figures.filter((figure) => !free.includes(figure));
      last.explained = last.explained.filter((figure) => !free.includes(figure));
    } else one.figures = one.above;
    const isSatisfied = !one.isPictured || one.figures.length > 1;
    [last, free] = [one, isSatisfied ? [...behind, ...below].slice(-1) : []];
    [one.text, one.stem] = [withoutFigures(text), withoutFigures(stem)];
    one.answers = answers.map(withoutFigures);
    one.explanations = explanations.map(withoutFigures).filter(Boolean);
    if (!areDrawn)
      one.options = options.map((option) => ({ ...option, text: withoutFigures(option.text ?? '') }));
  }
}

/** With the addresses of its pictures in place of their signs. */
export function addressed(printed: Printed, all: PlacedFigure[]): Printed {
  const pathsOf = (signs: string[]) =>
    signs.flatMap((sign) => all[(sign.codePointAt(0) ?? 0) % (SMALL - LARGE)]?.path ?? []);
  return {
    ...printed,
    figures: pathsOf(printed.figures),
    explained: pathsOf(printed.explained),
    options: printed.options.map((option) => {
      const [sign] = allSigns(option.text);
      if (!sign) return option;
      const { label, text } = option;
      if (sign >= String.fromCodePoint(PART)) return { label, text: `图 ${label}` };
      return { label, text: withoutFigures(text ?? ''), image_url: pathsOf([sign])[0] };
    }),
  };
}
