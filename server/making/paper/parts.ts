import { grouped } from '@/lib/grouped';
import { isJudgement, judgedBy } from './answers';
import type { Part } from './learnt/parts';
import {
  gapsIn,
  HEADING,
  labelsIn,
  markOf,
  NUMERAL,
  pointsIn,
  SIGN,
  SIGNED,
  unstressed,
  wordsOf,
} from './marks';
import { SEQUENCE } from './order';

const SAYS = /[\p{L}\p{N}√×/]/u;

/** "> B", "👉 B" */
const POINTER = /^\s*(?:>|=+>|-+>|[→⇒➜▶]|👉)+\s*/u;
/** What stands behind "答案：", "【解析】" or an arrow, also in brackets, if that begins the text. */
export function told(text: string) {
  const words = unstressed(text).replace(POINTER, '').trim();
  const [label] = labelsIn(words);
  if (!label || /[\p{L}\p{N}]/u.test(words.slice(0, label.from))) return words;
  const own = words.slice(label.to).trim();
  return /^[^(（]*[)）]$/.test(own) ? own.slice(0, -1) : own;
}
/** "（2）…" */
const isPoint = (text = '') => !!markOf(text.trim())?.shape.startsWith('(');
export const isBegun = ({ text }: Part, field: string) => {
  const [label] = labelsIn(text);
  return label?.field === field && !SAYS.test(text.slice(0, label.from));
};

/** "1. B", "试题 2 A", "1-5 BACDA", "(1) ②", "题号 1 2 3" */
const KEYED = new RegExp(
  `^(?!\\s*(?:${SEQUENCE}))[^\\p{L}\\d]*(?:题号|\\p{Script=Han}{0,2}\\s*${NUMERAL}[^\\p{L}]*(?:${SIGNED}|[①-⑧]|[a-h](?![a-z])))`,
  'u',
);
/** A key in words has a title, or counts again as the questions did; any other "1. …" counts the points of an answer. */
function withKeys(parts: Part[]) {
  const countedAs = (wanted: string) =>
    parts.filter(({ role, text }) => role === wanted && markOf(wordsOf(text))?.number).length;
  const isAgain = 2 * countedAs('K') > Math.max(countedAs('Q'), 4);
  let isKey = false;
  let above = 'H';
  return parts.map((part, at) => {
    const { text } = part;
    // "1. 答案：B" is for that question, and no other.
    const isCounted = part.role === 'A' && labelsIn(markOf(text.trim())?.text ?? '')[0]?.from === 0;
    const next = parts[at + 1];
    const isTitle = part.role === 'A' && !told(text) && next?.role === 'K' && KEYED.test(next.text);
    const role = isCounted || isTitle ? 'K' : part.role;
    if (/[QTO]/.test(role)) isKey = false;
    if (role === 'K')
      isKey ||=
        isAgain || (above === 'H' && next?.role !== 'T') || labelsIn(text).length > 0 || KEYED.test(text);
    // "答案" alone is a title, too, and so is "=== 对答案 ===".
    if (role !== 'X') above = told(text) ? role : 'H';
    else if (next?.role === 'K' && /答案/.test(text)) above = 'H';
    return { ...part, role: role === 'K' && !isKey ? 'E' : role };
  });
}

/** Behind the title of a key nothing is asked again, where no options stand there and most of it is sure to answer. */
function withWholeKey(parts: Part[]) {
  const from = parts.findLastIndex(({ role, text }) => /[HX]/.test(role) && KEY_TITLE.test(text));
  const behind = parts.slice(from + 1);
  const answering = behind.filter(({ role }) => role === 'K').length;
  const isKey = from > 0 && 2 * answering >= behind.length && !behind.some(({ role }) => role === 'O');
  return isKey
    ? parts.map((part, at) => (at > from && /[QqAE]/.test(part.role) ? { ...part, role: 'K' } : part))
    : parts;
}
const KEY_TITLE = /^[^\p{L}\d]*(?:.{0,20}答案.{0,6}|keys?|answers?)[^\p{L}\d]*$/iu;

const isBare = ({ role, text }: Part) =>
  role === 'A' && !SIGN.test(text) && !labelsIn(text).length && !POINTER.test(text);
/**
 * What nothing names answers a question only where most questions below a heading are answered so, within their words or
 * below them, and no key does.
 */
function withoutChance(parts: Part[]) {
  const countOf = (some: Part[], wanted: string) => some.filter(({ role }) => role === wanted).length;
  const isKeyed = 4 * countOf(parts, 'K') > countOf(parts, 'Q');
  let chapter = 0;
  const chapters = grouped(parts, ({ role }) => (role === 'H' ? ++chapter : chapter));
  return [...chapters.values()].flatMap((own) => {
    const areMeant = [true, false].filter((first) => {
      const alike = own.filter(({ isFirst }) => isFirst === first);
      return !isKeyed && 2 * countOf(alike, 'A') >= countOf(own, 'Q');
    });
    return own.map((part) =>
      !isBare(part) || areMeant.includes(part.isFirst) ? part : { ...part, role: 'q' },
    );
  });
}

/** What comes next, but for what belongs to nothing. */
export const nextOf = (parts: Part[], at: number, without = /X/) =>
  parts.slice(at + 1).find(({ role }) => !without.test(role));

/** "My mother __31__ a new one. He __32__ …" over "31." or over the options that fit */
function isOfGaps(text: string, next?: Part) {
  const gaps = gapsIn(text);
  const number = markOf(wordsOf(next?.text ?? ''))?.number ?? Number.NaN;
  return next?.role === 'O' ? gaps.length > 0 && !markOf(wordsOf(text)) : gaps.includes(number);
}

/** The parts of a paper, each with the role that it surely has, whatever it was taken for. */
export function surely(found: Part[]) {
  const parts = withoutChance(withKeys(withWholeKey(found)));
  const done: Part[] = [];
  /** "我的答案：" stands above it. */
  let isOwn = false;
  for (const [at, part] of parts.entries()) {
    const { text, isFirst } = part;
    let { role } = part;
    const last = done.at(-1);
    const next = nextOf(parts, at, /[Xq]/);
    const isHeading = HEADING.test(unstressed(text));
    const mayHead = isHeading || !markOf(wordsOf(text));
    // "正确的选A，错误的选B"
    if (/[QTX]/.test(role) && mayHead && !text.includes('\n') && judgedBy(text).length) role = 'H';
    // What stands on a line behind "答案：" is the answer, and so are "（2）…" below "（1）…".
    const isPointOf = isPoint(text) && last && (pointsIn(last.text).length || !told(last.text));
    // Words between an answer in words and its reasons belong to it.
    const isBetween =
      role === 'X' &&
      !part.isApart &&
      !!next &&
      isBegun(next, 'explanation') &&
      !SIGN.test(told(last?.text ?? '')) &&
      !/\d%/.test(text);
    const isRest = !isFirst || isPointOf || isBetween;
    if (last?.role === 'A' && isBegun(last, 'answer') && isRest && !isBegun(part, 'explanation')) {
      last.text += (isFirst ? '\n' : '') + text;
      continue;
    }
    // What somebody chose says nothing, unless that is said to be right.
    const isBelowChosen: boolean = isOwn && /[AE]/.test(role) && !labelsIn(text).length;
    isOwn = isBelowChosen || (isBegun(part, 'chosen') && !told(text));
    if (isBelowChosen) continue;
    if (isBegun(part, 'chosen')) {
      if (!/回答正确/.test(text) || isJudgement(told(text))) continue;
      role = 'A';
    }
    if (role !== 'K' && isBegun(part, 'explanation')) role = 'E';
    if (role === 'X' && isBegun(part, 'answer') && told(text)) role = 'A';
    // Whose gaps the next questions count is the text that these are about.
    if (role === 'Q' && isOfGaps(text, next)) role = 'T';
    // What stands above options asks, unless something else does, or it is surely a heading.
    const above = done.findLast(({ role }) => role !== 'X')?.role ?? '';
    if (/[HX]/.test(role) && next?.role === 'O' && !/[QqT]/.test(above) && !isHeading) role = 'Q';
    done.push({ ...part, role });
  }
  return done;
}
