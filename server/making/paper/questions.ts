import type { QuestionOption } from '@/lib/api/question-banks';
import { isPart, startsIn, wordsOf } from './counting';
import { plain } from './lines';
import { KIND, NUMERAL, numberIn } from './marks';
import type { Piece } from './pieces';

/** A question as it stands in a paper. */
export type Asked = {
  titles: string[];
  number: number;
  stem: string;
  options: QuestionOption[];
  /** The options that are ticked, bold or coloured. */
  marked: string;
  /** Stands in front: "（ B ）1." */
  before: string;
  answers: string[];
  explanations: string[];
  /** What nothing names, below the options. */
  asides: string[];
  /** The text that it asks about. */
  text: string;
};

/** "（6～8题共用备选答案）", "完成【1】～【2】题" */
export const SHARED_BY = new RegExp(
  `(${NUMERAL})\\s*[.．)）】\\]]?\\s*[-~～–—至到、和]\\s*第?\\s*[(（【[]?(${NUMERAL})\\s*[.．)）】\\]]?\\s*(?:小?题(?!均?[为是]?${KIND}|每)|(?<=^[(（【[][^)）】]*)[)）】\\]])`,
);
const OF_TEXTS = /阅读|材料|资料|短文|完形|案例|病例|共用|选项组|reading|cloze|passage/i;
/** What says only that there is a text, or options. */
export const INTRODUCES =
  /^Directions\b.*$|[(（][^()（）]*共用[^()（）]*[)）]|[^。！？!?\n]{0,200}(?:(?:共|回答|完成).{0,12}题|选出)[^。\n]*(?:。|$)|^(?:Passage\s*)?[(（【[]?[\dA-Z][)）】\]]?$/gim;
export const LEAST_TEXT = 30;

/** A text, or options, that questions share, and the last of them where that is told. */
type Shared = { text: string; options: QuestionOption[]; until: number };

/** What the next questions are about, if these lines are that. */
function sharedIn(pieces: Piece[], titles: string[], next: number): Shared | undefined {
  const texts = wordsOf(pieces).split('\n');
  const told = [...texts, ...titles.slice(-1)].map((text) => SHARED_BY.exec(text) ?? []);
  const [, from = '', to = ''] = told.find(([, one = '']) => numberIn(one) === next) ?? [];
  const { options } = optionsOf(pieces);
  const isText =
    options.length > 0 ||
    gapsIn(pieces).includes(next) ||
    (OF_TEXTS.test([...titles, ...texts].join()) && texts.some((text) => text.length > LEAST_TEXT));
  if (!from && !isText) return;
  const text = texts.flatMap((line) => line.replace(INTRODUCES, '').trim() || []).join('\n');
  return { text, options, until: to ? numberIn(to) : Number.POSITIVE_INFINITY };
}

/** "makes them more __26__ .", "Short breaks  28  the brain" */
export const NUMBERED_GAP =
  /(?:(?<=[\p{L},;.!?'’”"，。；、])[^\S\n]*(?:_+|[(（【[]|[^\S\n])|^_+)\s*(\d{1,3})(?:\s*_+|\s*[)）】\]]|[.．]\s*_{2,}|\s)(?!\s*\d)/gmu;
const LEAST_GAPS = 3;
const gapsIn = (pieces: Piece[]) =>
  Array.from(wordsOf(pieces).matchAll(NUMBERED_GAP), ([, numeral]) => Number(numeral));

/** Options without what parts them. */
export function withoutEnds(options: QuestionOption[]) {
  // Behind the last option only, it ends the question.
  const end = options.every(({ text }) => /。$/.test(text ?? ''))
    ? /\s*(?:；|(?<=\p{Script=Han});|\s\|)?\s*$/u
    : /\s*(?:[；。]|(?<=\p{Script=Han});|\s\|)?\s*$/u;
  return options.map(({ label, text }) => ({ label, text: (text ?? '').replace(end, '') }));
}

/** The options among these pieces, with the lines that go on with them, and those that are marked as right. */
function optionsOf(pieces: Piece[]) {
  const found = pieces
    .filter(({ letter }) => letter)
    .sort((one, other) => ((one.letter ?? '') < (other.letter ?? '') ? -1 : 1));
  const right = found.filter(({ isRight }) => isRight);
  return {
    options: withoutEnds(
      found.map(({ letter = '', text }) => ({
        label: letter,
        text: plain(text)
          .replace(/\s+/g, ' ')
          .replace(/^`([^`]+)`$/, '$1'),
      })),
    ),
    marked: right.length < found.length ? right.map(({ letter }) => letter).join('') : '',
  };
}

/** The question with which these pieces begin, and where it ends: what stands apart below it belongs to others. */
function questionOf(pieces: Piece[]) {
  const isChoice = pieces.some(({ letter }) => letter);
  const last = pieces.findLastIndex((piece) => isPart(piece) || (!isChoice && piece.mark));
  const stem: string[] = [];
  const asides: string[] = [];
  const options: Piece[] = [];
  const fields: { field: string; text: string }[] = [];
  let end = 0;
  for (const piece of pieces) {
    const { text, letter, sign = '', field, line } = piece;
    const before = pieces[end - 1];
    const isOpen = before?.field && !before.text;
    if (end > last && end && piece.isFirst && line.isApart && !isOpen) break;
    const option = options.at(-1);
    const told = fields.at(-1);
    if (field) fields.push({ field, text });
    else if (told) told.text += `\n${sign}${text}`;
    else if (letter) options.push({ ...piece });
    else if (!option) stem.push(piece.mark && !end ? piece.mark.text : text);
    else if (!asides.length) option.text = `${option.text} ${text}`.trim();
    else asides.push(text);
    end++;
  }
  const of = (name: string) => fields.flatMap(({ field, text }) => (field === name ? text.trim() : []));
  return {
    end,
    question: {
      stem: stem.filter(Boolean).join('\n'),
      ...optionsOf(options),
      asides,
      answers: of('answer'),
      explanations: of('explanation'),
    },
  };
}

const used = (pieces: Piece[]) => {
  for (const { line } of pieces) line.isUsed = true;
  return pieces;
};

/** The gaps of a text are questions where nothing else counts them. */
function gapsAsked(titles: string[], pieces: Piece[], starts: { number: number }[]): Asked[] {
  const numbers = gapsIn(pieces).filter(
    (gap, at, all) =>
      (all[at + 1] === gap + 1 || all[at - 1] === gap - 1) && !starts.some(({ number }) => number === gap),
  );
  const { options } = optionsOf(pieces);
  const text = wordsOf(pieces).replace(INTRODUCES, '').trim();
  const none = {
    stem: '',
    before: '',
    marked: '',
    answers: [],
    explanations: [],
    asides: [],
  };
  return numbers.length < LEAST_GAPS
    ? []
    : numbers.map((number) => ({ ...none, titles, number, options, text }));
}

/** The questions below one heading. */
export function questionsBelow(titles: string[], pieces: Piece[], above?: number): Asked[] {
  const found = startsIn(pieces, above);
  const isCounted = Boolean(found[0]?.number);
  const asked = gapsAsked(titles, isCounted ? pieces.slice(0, found[0]?.at) : pieces, found);
  if (asked.length) used(isCounted ? pieces.slice(0, found[0]?.at) : pieces);
  const starts = asked.length && !isCounted ? [] : found;

  let between = asked.length ? [] : pieces.slice(0, starts[0]?.at);
  const blocks = starts.map(({ at }, place) => pieces.slice(at, starts[place + 1]?.at));
  // Answers above their questions aren't surely theirs.
  const areAbove = between.some(({ field }) => field === 'answer');
  let shared: Shared | undefined;
  for (const [place, { number: printed, before }] of starts.entries()) {
    const number = printed || (asked.at(-1)?.number ?? 0) + 1;
    const own = blocks[place] ?? [];
    const begun = between.length ? sharedIn(between, titles, number) : undefined;
    if (begun) used(between);
    shared = begun ?? (shared && number <= shared.until ? shared : undefined);
    const { question, end } = questionOf(own);
    used(own.slice(0, end));
    between = own.slice(end);
    const options = question.options.length ? question.options : (shared?.options ?? []);
    if (areAbove) question.answers = [];
    asked.push({ ...question, options, titles, number, before, text: shared?.text ?? '' });
  }
  return asked;
}
