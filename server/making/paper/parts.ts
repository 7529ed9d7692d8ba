import { STRESS } from '@/lib/markdown';
import { isJudgement } from './answers';
import { HEADING } from './headings';
import type { Part } from './learnt/parts';
import { KIND, labelsIn, markOf, NUMERAL, pointsIn, SIGN, SIGNED } from './marks';

/** "（6～8题共用备选答案）", "完成【1】～【2】题" */
export const SHARED_BY = new RegExp(
  `(${NUMERAL})\\s*[.．)）】\\]]?\\s*[-~～–—至到、和]\\s*第?\\s*[(（【[]?(${NUMERAL})\\s*[.．)）】\\]]?\\s*(?:小?题(?!均?[为是]?${KIND}|每)|(?<=^[(（【[][^)）】]*)[)）】\\]])`,
);
/** "试题 3" */
const COUNTS = /^\s*\p{Script=Han}{0,4}\s*\d{1,3}\s*$/u;
/** "### 1." */
const HEADED = /^\s*#+\s+/gm;
const SAYS = /[\p{L}\p{N}√×/]/u;
const STRESSED = new RegExp(
  String.raw`(\x60{3}[\s\S]*\x60{3})|(?<!\x60)\x60(?!\x60)|${STRESS}|(?<![_\d])__(?=[^_\s\d])|(?<=[^_\s\d])__(?!_)`,
  'gm',
);
/** "**北京**", "__北京__", "`open()`", but not in code */
export const unstressed = (text: string) => text.replace(STRESSED, '$1');

export const wordsOf = (text: string) => unstressed(text).replace(HEADED, '').trim();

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
export const isPoint = (text: string) =>
  /^\s*[(（]/.test(text) && !!markOf(text.trim())?.shape.startsWith('(');
export const isBegun = ({ text }: Part, field: string) => {
  const [label] = labelsIn(text);
  return label?.field === field && !SAYS.test(text.slice(0, label.from));
};

/** "1. B", "试题 2 A", "1-5 BACDA", "(1) ②", "题号 1 2 3" */
const KEYED = new RegExp(
  `^[^\\p{L}\\d]*(?:题号|\\p{Script=Han}{0,2}\\s*${NUMERAL}[^\\p{L}]*(?:${SIGNED}|[①-⑧]|[a-h](?![a-z])))`,
  'u',
);
/** "选一选：B B C A" */
const ROW = /^(?!.*答案)\p{Script=Han}{2,8}[:：]\s*(?:[A-H√×对错]\s*){3,}$/u;
const endsOpen = (text: string) => /[=＝?？]\s*$/.test(text);
/**
 * A key in words has a title, or counts again as the questions did; any other "1. …" counts the points of an answer. Nothing
 * within a key asks.
 */
function withoutPoints(parts: Part[]) {
  const numbersOf = (wanted: string) =>
    parts.flatMap(({ role, text }) => (role === wanted && markOf(wordsOf(text))?.number) || []);
  const [asked, keyed] = [numbersOf('Q'), numbersOf('K')];
  const isAgain =
    2 * keyed.length > Math.max(asked.length, 4) && keyed.every((number) => asked.includes(number));
  // A key in front of all questions has none behind them.
  const first = parts.findIndex(({ role }) => role === 'Q');
  const isAhead = parts.slice(0, first).filter(({ role }) => role === 'K').length > 2;
  let isKey = false;
  let above = 'H';
  return parts.map((part, at) => {
    const { text } = part;
    if (part.role === 'K' && /\p{Script=Han}{6}/u.test(text)) {
      // Nor does one begin above its title.
      const next = isKey ? undefined : nextOf(parts, at, /[^HQO]/);
      const isAbove = next?.role === 'H' && /答案/.test(next.text);
      if (isAbove || (isAhead && at > first)) part.role = 'Q';
    }
    const isRow = ROW.test(text.trim());
    // "1. 答案：B" is for that question, and no other.
    const isCounted = part.role === 'A' && labelsIn(markOf(text.trim())?.text ?? '')[0]?.from === 0;
    const isKeyed =
      part.role === 'Q'
        ? isKey && /[KE]/.test(parts[at + 1]?.role ?? '')
        : part.role === 'K' || isCounted || isRow;
    const role = isKeyed ? (endsOpen(text) ? 'Q' : 'K') : part.role;
    if (/[QTO]/.test(role)) isKey = false;
    if (role === 'K')
      isKey ||= isAgain || isRow || above === 'H' || labelsIn(text).length > 0 || KEYED.test(text);
    // "答案" alone is a title, too.
    if (role !== 'X') above = told(text) ? role : 'H';
    return { ...part, role: role === 'K' && !isKey ? 'E' : role };
  });
}

const isBare = ({ role, text }: Part) =>
  role === 'A' && !SIGN.test(text) && !labelsIn(unstressed(text)).length && !POINTER.test(text);
/**
 * What nothing names answers a question only where most questions below a heading are answered so, within their words or
 * below them, and no key does. What stands beside labelled answers belongs to nothing.
 */
function withoutChance(parts: Part[]) {
  const chapters: Part[][] = [[]];
  for (const part of parts) {
    if (part.role === 'H') chapters.push([]);
    chapters.at(-1)?.push(part);
  }
  const countOf = (wanted: string) => parts.filter(({ role }) => role === wanted).length;
  const isKeyed = 4 * countOf('K') > countOf('Q');
  return chapters.flatMap((own) => {
    const asked = own.filter(({ role }) => role === 'Q').length;
    const areMost = (some: Part[]) => 2 * some.length >= asked;
    const answers = own.filter(({ role }) => role === 'A');
    const areLabelled = areMost(answers.filter((one) => one.isFirst && !isBare(one) && told(one.text)));
    return own.map((part) => {
      if (!isBare(part)) return part;
      if (part.isFirst && areLabelled) return { ...part, role: 'X' };
      const areMeant = !isKeyed && areMost(answers.filter(({ isFirst }) => isFirst === part.isFirst));
      return areMeant ? part : { ...part, role: 'q' };
    });
  });
}

/** What comes next, but for what belongs to nothing. */
export function nextOf(parts: Part[], at: number, without = /X/) {
  let next = at + 1;
  while (next < parts.length && without.test(parts[next]?.role ?? '')) next++;
  return parts[next];
}

/** "二、多项选择题。每题所设选项中…，本部分含4—5题": it says how to answer, and nothing to ask about. */
const INSTRUCTS = new RegExp(`^\\s*[一二三四五六七八九十]+\\s*[、.．]\\s*${KIND}题?[。，,（(:：]`);

/** The parts of a paper, each with the role that it surely has, whatever it was taken for. */
export function surely(found: Part[]) {
  const parts = withoutChance(withoutPoints(found));
  const done: Part[] = [];
  const headings = new Set<string>();
  let isAbout = false;
  for (const [at, part] of parts.entries()) {
    const { text, isFirst } = part;
    const last = done.at(-1);
    const next = nextOf(parts, at, /[Xq]/);
    // What heads each page heads nothing anew.
    if (part.role === 'H' && !HEADING.test(unstressed(text))) {
      if (headings.has(text)) continue;
      headings.add(text);
    }
    const counted = part.role === 'Q' ? markOf(wordsOf(text)) : undefined;
    // "（一）某厂有三台机器。" above "2. …"
    if (counted?.shape === '(一)' && next?.role === 'Q' && markOf(wordsOf(next.text))?.shape === '1.')
      part.role = 'T';
    // "试题 3" above the question
    if (/[HX]/.test(part.role) && next?.role === 'Q' && COUNTS.test(text)) {
      next.text = `${text}\n${next.text}`;
      continue;
    }
    // "答案：" between "（2）…" and "（1）…" answers all of them.
    if (last?.role === 'Q' && isPoint(last.text) && next && isPoint(next.text) && !told(text)) {
      done.push({ ...part, role: 'A', text: '答案：' });
      continue;
    }
    // What stands on a line behind "答案：" is the answer, and so are "（2）…" below "（1）…".
    const { length } = pointsIn(last?.text ?? '').points;
    const isNext =
      (length || !told(last?.text ?? '')) && markOf(text)?.number === length + 1 && isPoint(text);
    const isRest =
      last?.role === 'A' && (!isFirst || isNext) && isBegun(last, 'answer') && !isBegun(part, 'explanation');
    if (isRest && (!/[HT]/.test(part.role) || !told(last.text))) {
      last.text += (isFirst ? '\n' : '') + text;
      continue;
    }
    // "A" or "本题解析" alone is about the next line.
    const isOpen =
      last && isFirst && (last.role === 'E' ? !told(last.text) : /^\s*[A-H]\s*$/.test(last.text));
    if (
      isOpen &&
      /[OE]/.test(last.role) &&
      part.role !== last.role &&
      !labelsIn(text).length &&
      !markOf(text)
    ) {
      last.text += `\n${text}`;
      continue;
    }
    // "**" says nothing, and "我的答案：B" nothing for sure.
    const line = `${isFirst ? '' : parts[at - 1]?.text.split('\n').at(-1)}${text}`;
    if (/[OA]/.test(part.role) && (!SAYS.test(text) || labelsIn(line).at(-1)?.field === 'chosen')) continue;
    let { role } = part;
    if (isBegun(part, 'chosen')) {
      // "你的回答正确" says only that.
      if (!/回答正确/.test(text) || isJudgement(told(text))) continue;
      role = 'A';
    }
    if (role !== 'K' && isBegun(part, 'explanation')) role = 'E';
    // What stands above options asks, unless something else does, or it is surely a heading.
    const above = done.findLast(({ role }) => role !== 'X')?.role ?? '';
    const isAsked = /[QqT]/.test(above) || HEADING.test(unstressed(text));
    if (/[HX]/.test(role) && next?.role === 'O' && !isAsked) role = 'Q';
    // A text that is counted as questions are, with none below it, is one.
    const shape = markOf(wordsOf(text))?.shape;
    const isAlone = /[HK]/.test(next?.role ?? 'H') || shape === markOf(wordsOf(next?.text ?? ''))?.shape;
    if (role === 'T' && shape === '1.' && isAlone) role = 'Q';
    // What stands between "回答1～5题" and the first of them is what they are about.
    const hasPoints = next?.role === 'Q' && isPoint(next.text) && !isPoint(text);
    if (/[HTQ]/.test(role) && SHARED_BY.test(text) && !INSTRUCTS.test(text)) isAbout = true;
    else if (/[QT]/.test(role) && hasPoints) isAbout = true;
    else if (role === 'O' || (role === 'Q' && (markOf(wordsOf(text)) || done.at(-1)?.role !== 'T')))
      isAbout = false;
    done.push({ ...part, role: isAbout ? 'T' : role });
  }
  return done;
}
