import type { QuestionOption } from '@/lib/api/question-banks';
import { countsOf } from '@/lib/counts';
import { grouped } from '@/lib/grouped';
import { HEADING, NOTICE, titlesBelow } from './headings';
import { type Line, plain } from './lines';
import { type Mark, markOf, NUMERAL, numberIn, SIGNED } from './marks';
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

const ASKS = /[?？]|_{2,}|＿|[(（]\s*[)）]/;
/** "请简述…" */
export const DEMANDS =
  /^(?:(?:请|试|根据|结合)[^。]{0,20})?(?:简述|试述|论述|分析|说明|指出|概括|评价|评析|比较|计算|求|写出|翻译|解释|列举|谈谈|请)(?!.{0,4}题)/m;
/** "（√）", "（B）" behind a statement, or what ends it: "宗旨是（为人民服务）。" */
const JUDGED = new RegExp(
  `(?:[(（]\\s*${SIGNED}\\s*|[是为叫作称于在有即][(（][^()（）]{2,40})[)）][.。]?$`,
  'm',
);
/** So many ways of counting are tried, and so many pieces looked at to see what is asked. */
const [MOST_WAYS, MOST_PIECES] = [8, 80];

type Start = Mark & { at: number; asks: number };

const wordsOf = (pieces: Piece[]) =>
  pieces.flatMap(({ letter, text }) => (letter || !text ? [] : text)).join('\n');
const isPart = (piece?: Piece) => Boolean(piece?.letter || piece?.field);

/** How surely these lines ask something: 2 a choice, 1 anything else, -1 more than one choice. */
function askingOf(pieces: Piece[]) {
  const end = pieces.findIndex(({ field }) => field);
  const asked = end < 0 ? pieces : pieces.slice(0, end);
  const choices = asked.filter(({ letter }) => letter === 'A').length;
  if (choices) return choices > 1 ? -1 : 2;
  const words = wordsOf(asked);
  const isAsked = ASKS.test(words) || DEMANDS.test(words) || JUDGED.test(words) || pieces[0]?.mark?.before;
  return isAsked || (words && pieces.some(({ field }) => field === 'answer')) ? 1 : 0;
}

/** Where nothing is numbered: whatever stands below an empty line, an answer or the last option. */
const unnumbered = (pieces: Piece[]) =>
  pieces.flatMap((piece, at) =>
    piece.isFirst && !isPart(piece) && (piece.line.isApart || !at || isPart(pieces[at - 1]))
      ? { shape: '', number: Number.NaN, before: '', text: piece.text, at, asks: 0 }
      : [],
  );

/** The outermost numbers that count questions, as surely as any others do. */
export function startsIn(pieces: Piece[]): Start[] {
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
    const inTurn = starts.filter(({ number }, at) => number === (starts[at - 1]?.number ?? 0) + 1);
    const worth = starts.reduce((sum, { asks }) => sum + asks, inTurn.length / 100);
    // An empty line, or a point, parts more than questions.
    const isCounted = starts.some(({ number }) => number);
    const choices = starts.filter(({ asks }) => asks === 2).length;
    return { starts, isCounted, choices, worth: isCounted ? worth : worth / 2 };
  });
  const best = counted.reduce((most, one) => (one.worth > most.worth ? one : most));
  const outer = counted.find(
    ({ starts, isCounted, choices, worth }) =>
      isCounted &&
      choices >= best.choices &&
      worth * 3 >= best.worth &&
      (starts[0]?.at ?? 0) < (best.starts[0]?.at ?? 0),
  );
  return best.worth ? accepted((outer ?? best).starts) : [];
}

/** Numbers come in their turn, and others only where something is asked: an answer has its own points. */
function accepted(starts: Start[]) {
  const done: Start[] = [];
  for (const [at, start] of starts.entries()) {
    const { number, asks } = start;
    const last = done.at(-1)?.number ?? 0;
    const comes = () =>
      starts.slice(at + 1, at + MOST_PIECES).some((one) => one.number === number && one.asks);
    if (asks ? number === 1 || !(number <= last) : (!done.length || number === last + 1) && !comes())
      done.push(start);
  }
  return done;
}

/** "（6～8题共用备选答案）", "完成【1】～【2】题" */
const SHARED_BY = new RegExp(
  `(${NUMERAL})\\s*[.．)）】\\]]?\\s*[-~～–—至到、和]\\s*第?\\s*[(（【[]?(${NUMERAL})\\s*[.．)）】\\]]?\\s*(?:小?题|(?<=^[(（【[][^)）】]*)[)）】\\]])`,
);
const OF_TEXTS = /阅读|材料|资料|短文|完形|案例|病例|共用|选项组|reading|cloze|passage/i;
/** What says only that there is a text, or options. */
const INTRODUCES =
  /^Directions\b.*$|[(（][^()（）]*共用[^()（）]*[)）]|[^。！？!?\n]*(?:(?:共|回答|完成).{0,12}题|选出)[^。\n]*(?:。|$)|^(?:Passage\s*)?[(（【[]?[\dA-Z][)）】\]]?$/gim;
const LEAST_TEXT = 30;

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

/** The options among these pieces, with the lines that go on with them, and those that are marked as right. */
function optionsOf(pieces: Piece[]) {
  const found = pieces
    .filter(({ letter }) => letter)
    .sort((one, other) => ((one.letter ?? '') < (other.letter ?? '') ? -1 : 1));
  const right = found.filter(({ isRight }) => isRight);
  return {
    options: found.map(
      ({ letter = '', text }): QuestionOption => ({
        label: letter,
        text: plain(text)
          .replace(/\s+/g, ' ')
          .replace(/\s*[;；。|]?\s*$/, ''),
      }),
    ),
    marked: right.length < found.length ? right.map(({ letter }) => letter).join('') : '',
  };
}

/** The question with which these pieces begin, and where it ends: what stands apart below it belongs to others. */
function questionOf(pieces: Piece[], number: number, isLoose: boolean, widest: number) {
  const isChoice = pieces.some(({ letter }) => letter);
  const last = pieces.findLastIndex((piece) => isPart(piece) || (!isChoice && piece.mark));
  const stem: string[] = [];
  const asides: string[] = [];
  const options: Piece[] = [];
  const fields: { field: string; text: string }[] = [];
  let end = 0;
  for (const piece of pieces) {
    const { text, letter, field, line } = piece;
    const before = pieces[end - 1];
    const isOpen = before?.field && !before.text;
    const [, from] = (end && piece.isFirst && SHARED_BY.exec(text)) || [];
    if (from && numberIn(from) > number) break;
    const isClosed = !isLoose || (options.length && !fields.length);
    if (end > last && end && piece.isFirst && line.isApart && !isOpen && isClosed) break;
    const told = fields.at(-1);
    const option = options.at(-1);
    if (field) fields.push({ field, text });
    else if (told) told.text += `\n${letter ? `${letter}. ` : ''}${text}`;
    else if (letter) options.push({ ...piece });
    else if (!option) stem.push(piece.mark && !end ? piece.mark.text : text);
    else if (!asides.length && (!option.text || text.length < 6 || option.line.text.length > 0.8 * widest))
      option.text = `${option.text} ${text}`.trim();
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

/**
 * Where the first answer stands above the first question, and none below the last, each answers the question below it, if
 * empty lines tell so; otherwise a question may have been lost, and none is sure.
 */
function answersToTheirs(lead: Piece[], blocks: Piece[][]) {
  const answerIn = (own: Piece[]) => own.findIndex(({ field, isFirst }) => isFirst && field === 'answer');
  if (answerIn(lead) < 0 || answerIn(blocks.at(-1) ?? lead) >= 0) return;
  const own = [lead, ...blocks].map((pieces) => {
    const from = answerIn(pieces);
    return from < 0 ? [] : pieces.splice(from);
  });
  const areAbove = blocks.every(
    (block, at) => !block[0]?.line.isApart && own[at]?.[0]?.line.isApart !== false,
  );
  for (const [at, block] of areAbove ? blocks.entries() : []) block.push(...(own[at] ?? []));
}

const NONE = { before: '', marked: '', answers: [], explanations: [], asides: [] };

/** The questions below one heading. */
function questionsBelow(titles: string[], pieces: Piece[]): Asked[] {
  const asked: Asked[] = [];
  const found = startsIn(pieces);
  const gaps = gapsIn(pieces).filter(
    (gap, at, all) =>
      (all[at + 1] === gap + 1 || all[at - 1] === gap - 1) && !found.some(({ number }) => number === gap),
  );
  const areGaps = gaps.length >= LEAST_GAPS;
  const starts = areGaps && !found[0]?.number ? [] : found;
  if (NOTICE.test(titles.at(-1) ?? '') && !starts.some(({ asks }) => asks === 2)) return [];
  const lead = pieces.slice(0, starts[0]?.at);
  if (areGaps) {
    const text = wordsOf(lead).replace(INTRODUCES, '').trim();
    for (const { line } of lead) line.isUsed = true;
    for (const number of gaps)
      asked.push({ ...NONE, titles, number, options: optionsOf(lead).options, stem: '', text });
    lead.length = 0;
  }
  const blocks = starts.map(({ at }, place) => pieces.slice(at, starts[place + 1]?.at));
  answersToTheirs(lead, blocks);
  // Where most answers have paragraphs, or the last option is one, these belong to them.
  const isLong = (own: Piece[]) =>
    own.slice(own.findLastIndex(isPart) + 1 || 1).some(({ isFirst, line }) => isFirst && line.isApart);
  const isLoose = 2 * blocks.slice(0, -1).filter(isLong).length > blocks.length - 1;
  const widest = pieces.reduce((most, { line }) => Math.max(most, line.text.length), 20);
  const counts = countsOf(blocks.flatMap((own) => [...new Set(own.map(shapeOf))]));
  const bank = bankBelow(blocks);
  let between = lead;
  let shared: Shared | undefined;
  for (const [place, { number: printed, before }] of starts.entries()) {
    const number = printed || (asked.at(-1)?.number ?? 0) + 1;
    const block = blocks[place] ?? [];
    const first = block.findIndex(isPart);
    const own = block.filter(
      (piece, at) =>
        at <= first ||
        isPart(piece) ||
        blocks.length < 3 ||
        2 * (counts.get(shapeOf(piece)) ?? 0) <= blocks.length,
    );
    const begun = between.length ? sharedIn(between, titles, number) : undefined;
    for (const { line } of begun ? between : []) line.isUsed = true;
    shared = begun ?? (shared && number <= shared.until ? shared : undefined);
    const { question, end } = questionOf(own, number, isLoose, widest);
    for (const { line } of own.slice(0, end)) line.isUsed = true;
    between = own.slice(end);
    const options = [question.options, bank, shared?.options ?? []].find(({ length }) => length) ?? [];
    asked.push({ ...question, options, titles, number, before, text: shared?.text ?? '' });
  }
  return asked;
}
const shapeOf = ({ text }: Piece) => text.replace(/[\dA-H]+/g, '0');

/** Options below the last of several questions that have none are those of all; they are taken from it. */
function bankBelow(blocks: Piece[][]) {
  const [last = [], ...others] = blocks.toReversed();
  const from = last.findIndex(({ letter }) => letter);
  if (from < 0 || others.length < 2 || others.flat().some(isPart) || last.length - from < blocks.length)
    return [];
  const bank = last.splice(from);
  for (const { line } of bank) line.isUsed = true;
  return optionsOf(bank).options;
}

/** Questions and the key to them, which stands behind all, or behind those of each chapter. */
export type Sheet = { asked: Asked[]; key: string[] };

/** "高一物理参考答案", "Answer key", "答案：1.A" */
const KEY =
  /^(?![A-H]\s)(?:[一二三四五六七八九十]+、|附\S{0,3}[:：]\s*)?[^，。？?！!:：.．、写填将把求你说给得]{0,20}?(?<!备选|[A-Za-z])(?:(?:答案(?!选项)|参考|正[解答]|[详题]解|解析|解答(?!题))[^\sA-Z，。？?！!:：\d()（）【】[\]]{0,8}|Answers?(?:\s+keys?)?|Ans|Keys?)\s*[】\])）]?(?:[(（][^()（）]*[)）])?\s*(?:$|[:：|]\s*|(?=\s*(?:[(（【[]?\d|[A-H√×]{2,}$)))/i;
/** Numbers above the answers to them. */
const ROW = new RegExp(`^(?:${NUMERAL}[|\\s]+){2,}${NUMERAL}[|\\s]*$`);
const TOLD = new RegExp(`^[|\\s(（]*${SIGNED}(?:[|\\s)）。]|$)`);
/** A key without a title: "1-5 BACAB", "1.B 2.C 3.A", "题号 1 2 3", "81.【答案】C" */
const BARE_KEY = new RegExp(
  [
    `^(?:[一二三四五六七八九十]+、)?\\d{1,3}\\s*[-–—~～至]\\s*\\d{1,3}\\s*[:：.．、]?\\s*[A-H√×对错][\\s,，]*[A-H√×对错]`,
    `^(?:[一二三四五六七八九十]+、)?(?:${NUMERAL}\\s*[.．、:：)）—-]*\\s*[A-O√×]+[\\s,，;；、]*){2}${NUMERAL}`,
    '^[|\\s]*题号(?:[|\\s]*[\\d①-⑳]|\\s*$)',
    ROW.source,
    '^第?\\d{1,3}题(?:参考|答)',
    `^${NUMERAL}\\s*[.．、)）]?\\s*(?:[【[]答案[】\\]]|(?=[A-O]+(?:\\s\\s|[。(（]|$)))\\s*[A-O]`,
  ].join('|'),
);

/** "单元测验（二）" */
const setOf = (name: string) => /[(（]([一二三四五六七八九十\dA-D]+)卷?[)）]/.exec(name)?.[1];

export function sheetsIn(lines: Line[], pieces: Piece[]): Sheet[] {
  const main = startsIn(pieces);
  const usual = main.filter(({ asks }) => asks).length >= 2 ? main[0]?.shape : undefined;
  // What stands below each question is its own answer, and no key.
  const labels = pieces.filter(({ field, line }) => field === 'answer' && !markOf(line.text)).length;
  const areBelow = 2 * labels >= main.length && (labels > 1 || main.length < 2);
  const name = setOf(lines[0]?.text ?? '');
  function keyAt(at: number) {
    const { text } = pieces[at]?.line ?? { text: '' };
    const [label = ''] = pieces[at]?.letter ? [] : (KEY.exec(text) ?? []);
    const next = pieces[at + 1]?.line.text ?? '';
    if (BARE_KEY.test(text)) return !ROW.test(text) || TOLD.test(next) ? text : undefined;
    const rest = text.slice(label.length);
    const isFollowed = BARE_KEY.test(rest || next);
    if (!label || (!isFollowed && (areBelow || (rest && !markOf(rest))))) return;
    return rest;
  }
  const sheets: Sheet[] = [];
  let titles: string[] = [];
  let asked: Asked[] = [];
  let own: Piece[] = [];
  const end = () => {
    if (own.length) asked.push(...questionsBelow(titles, own));
    own = [];
  };
  for (let at = 0; at < pieces.length; at++) {
    const piece = pieces[at] as Piece;
    const { line } = piece;
    const key = at && piece.isFirst ? keyAt(at) : undefined;
    if (key !== undefined) {
      end();
      const to = questionsAfter(pieces, at);
      const told = [...new Set(pieces.slice(at, to).map((one) => one.line))];
      for (const one of told) one.isUsed = true;
      const set = setOf(KEY.exec(line.text)?.[0] ?? '');
      // The answers to another paper stand beside its own.
      const isForeign = name && set && name !== set;
      if (!isForeign) sheets.push({ asked, key: [key, ...told.slice(1).map(({ text }) => text)] });
      if (!isForeign) asked = [];
      at = to - 1;
    } else if (piece.isFirst && !isPart(piece) && isTitle(pieces, at, usual)) {
      end();
      titles = titlesBelow(titles, line.text);
    } else own.push(piece);
  }
  end();
  return [...sheets, { asked, key: [] }];
}

/** "一、积累与运用", but not "一、什么是氧化？" */
function isHeading(pieces: Piece[], at: number) {
  const { line, mark, text } = pieces[at] as Piece;
  return (
    HEADING.test(line.text) && !isPart(pieces[at + 1]) && !ASKS.test(text) && !DEMANDS.test(mark?.text ?? '')
  );
}

function isTitle(pieces: Piece[], at: number, usual?: string) {
  const { line, mark, text } = pieces[at] as Piece;
  const above = pieces[at - 1];
  // "2/5" above "判断题"
  if ((above?.mark && !above.mark.text && !line.isApart) || (mark && mark.shape === usual)) return false;
  const isName = !at && !mark && !pieces[1]?.letter && !/[。！？.!?：:]$/.test(text);
  return isName || line.isHeading || NOTICE.test(line.text) || isHeading(pieces, at);
}

const ENTRY = new RegExp(`${NUMERAL}[\\s.．、:：)）】—-]*[(（【[]?${SIGNED}|答案|解析|^${NUMERAL}[.．、]`);
/** Where questions go on behind a key: above the next options, with what they are about. */
function questionsAfter(pieces: Piece[], key: number) {
  let at = key + 1;
  while (at < pieces.length && pieces[at]?.letter !== 'A') at++;
  if (at === pieces.length) return at;
  while (at > key && !pieces[at]?.mark) at--;
  while (at > key + 1 && !ENTRY.test(pieces[at - 1]?.line.text ?? '')) at--;
  return Math.max(at, key + 1);
}
