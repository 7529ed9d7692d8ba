import { titlesBelow } from '../headings';
import { written } from '../key';
import { plain } from '../lines';
import { LETTERS, labelsIn, letterOf, markOf, numberIn } from '../marks';
import { type Asked, INTRODUCES, SHARED_BY } from '../questions';
import { type Sheet, setOf } from '../sheets';
import type { Part } from './parts';

const OPTION =
  /^[\s*>○◯●□☐•·▪-]*(?:选项\s*|\[ ?\]\s*)?(√|\[[xX√]\])?\s*[*\u2060]*(?:[(（【[]?\s*((?:[A-Oa-o](?![A-Za-z])|[①-⑧甲乙丙丁戊]|[1-8](?!\d)))\s*[)）】\]]?\s*[.．、:：]?)?\s*/;
/** "[6～8]" */
const RANGE = /^[(（【[]\d+\D+\d+[)）】\]]$/gm;
const SAYS = /[\p{L}\p{N}√×/]/u;
/** "**北京**", "__北京__" */
const unstressed = (text: string) => plain(text).replace(/\*\*|(?<!_)__(?=[^_\s])|(?<=[^_\s])__(?!_)/g, '');

/** What stands behind "答案：", "【解析】" or an arrow, also in brackets, if that begins the text. */
function told(text: string) {
  const words = unstressed(text)
    .trim()
    .replace(/^(?:[→⇒➜▶]|👉)+\s*/u, '');
  const [label] = labelsIn(words);
  if (!label || /[\p{L}\p{N}]/u.test(words.slice(0, label.from))) return words;
  const own = words.slice(label.to);
  return (/^[(（]/.test(words) ? own.replace(/[)）]$/, '') : own).trim();
}
/** "展开解答 正确选项：C" */
function choiceIn(answer: string) {
  const at = answer.search(/(?<![A-Za-z])(?:[A-O]{1,8}|[a-h])(?![A-Za-z'’])|[①-⑧]/);
  return at > 0 && at < 16 ? answer.slice(at) : answer;
}

const SIGN = /^[^\p{L}\d√×]*(?:[A-O](?:[\s、,，]*[A-O])*|[√×对错])[^\p{L}\d]*$/u;
/** "BAD" or "A、C、E" below several questions answers each of them; "ABD" may be the answer to the last. */
function eachOf(words: string, count: number) {
  const signs = words.match(/[A-O√×对错]/g) ?? [];
  const isMixed = /[\s,，、;；]/.test(words) || signs.some((sign, at) => sign <= (signs[at - 1] ?? ''));
  const areSingle = isMixed && /^[A-O√×对错\s,，、;；]+$/.test(words) && signs.length === count;
  const all = areSingle ? signs : words.split(/[\s,，、;；]+/);
  return count > 1 && all.length === count && all.every((one) => SIGN.test(one)) ? all : [];
}

/** "1. B", "问2=③", "5.（1）郡县制" */
const ENTRY =
  /^[^\p{N}\n]{0,6}?(\d{1,3}|[①-⑳]|[一二三四五六七八九十]{1,3}(?=[、.．]))\s*[)）】\]题]?\s*(?:[.．、:：=＝)）]|[—–-]+)*\s*/u;
function entryOf(text: string) {
  const [mark = '', numeral] = ENTRY.exec(text) ?? [];
  return numeral && mark.length < text.length
    ? { number: numberIn(numeral), text: text.slice(mark.length).trim() }
    : { number: 0, text: text.trim() };
}

/** What a key tells to each question, in the order that both have. */
function answersIn(key: string[], asked: Asked[]): string[] {
  const lines = written(key).split('\n');
  const entries = lines.filter((line) => line.trim()).map(entryOf);
  const answers: string[] = [];
  let place = -1;
  for (const { number, text } of entries) {
    const next = (own: number) => asked.findIndex((one, at) => one.number === own && at > place);
    const at = number ? next(number) : -1;
    // "5.（1）…" where only the small questions are asked
    const inner = number && at < 0 ? entryOf(text) : { number: 0, text: '' };
    const innerAt = inner.number ? next(inner.number) : -1;
    if (!number && place >= 0) answers[place] += `\n${text}`;
    if (at < 0 && innerAt < 0) continue;
    place = Math.max(at, innerAt);
    answers[place] = at < 0 ? inner.text : text;
  }
  if (entries.some(({ number }) => number)) return answers;
  const texts = entries.map(({ text }) => text);
  const ways = [
    texts,
    ...texts.map((text) => eachOf(text, asked.length)),
    texts.join('').match(/[A-O√×对错]/g),
  ];
  return ways.find((way) => way?.length === asked.length) ?? [];
}
/** A key of which much fits no option is another's, or has slipped. */
const MOST_ODD = 4;
function answerFrom(key: string[], asked: Asked[]) {
  const answers = answersIn(key, asked);
  const odd = asked.filter(({ options }, at) => {
    const [sign = ''] = /^[A-O]+(?![A-Za-z])/.exec(answers[at] ?? '') ?? [];
    return options.length && [...sign].some((letter) => !options.some(({ label }) => label === letter));
  });
  if (MOST_ODD * odd.length > asked.length) return;
  for (const [at, one] of asked.entries()) if (answers[at]) one.answers.push(answers[at]);
}

/**
 * Whatever else a part was taken for: what stands on a line behind "答案：" is the answer, and what stands between "回答1～5题"
 * and the first of them is what they are about.
 */
function joined(parts: Part[]) {
  const done: Part[] = [];
  let isAbout = false;
  for (const part of parts) {
    const last = done.at(-1);
    if (part.role === 'Q' && !part.text.replace(INTRODUCES, '').trim()) isAbout = true;
    else if (/[QO]/.test(part.role)) isAbout = false;
    else if (/[HT]/.test(part.role) && SHARED_BY.test(part.text)) isAbout = true;
    if (last?.role === 'A' && !part.isFirst && /[qAOoR]/.test(part.role) && labelsIn(last.text).length)
      last.text += part.text;
    else if (!/[OA]/.test(part.role) || SAYS.test(part.text))
      done.push({ ...part, role: isAbout ? 'T' : part.role });
  }
  return done;
}

type Shared = Pick<Asked, 'text' | 'options'> & { until: number };
const nothing = (): Shared => ({ text: '', options: [], until: Number.POSITIVE_INFINITY });

/** The questions of a paper with their answers, as its parts have it. */
export function sheetsOf(printed: Part[]): Sheet[] {
  const parts = joined(printed);
  const asked: Asked[] = [];
  const set = setOf(parts[0]?.text);
  let titles: string[] = [];
  let shared = nothing();
  /** The question that goes on; none below a heading or a text. */
  let one: Asked | undefined;
  /** Those that nothing has answered yet. */
  let open: Asked[] = [];
  /** Answers that stand in front of their question. */
  let ahead: string[] = [];
  let isAbove = false;
  const key = { lines: [] as string[], isOpen: false, isOther: false, isAhead: false, from: 0 };
  const endKey = () => {
    key.isOpen = false;
    if (!key.lines.length || key.isAhead) return;
    answerFrom(key.lines.splice(0), asked.slice(key.from));
    key.from = asked.length;
  };
  for (const [at, { role, text, isFirst }] of parts.entries()) {
    const words = unstressed(text).trim();
    const next = parts[at + 1];
    if (role === 'H') key.isOther = Boolean(set && setOf(text) && set !== setOf(text));
    if (role === 'K') {
      key.isAhead ||= !asked.length;
      key.isOpen = true;
      if (!key.isOther) key.lines.push(words);
    } else if (key.isOpen && /[Aaoqk]/.test(role)) {
      key.lines.push(`${key.lines.pop() ?? ''}${isFirst ? '\n' : ''}${text}`);
    } else if (key.isOpen && /[EHX]/.test(role)) continue;
    else if (role === 'H') {
      titles = titlesBelow(titles, words);
      [shared, open, one] = [nothing(), [], undefined];
    } else if (role === 'T') {
      endKey();
      if (one) shared = nothing();
      const [, , to] = SHARED_BY.exec(words) ?? [];
      if (to) shared.until = numberIn(to);
      const own = words.replace(INTRODUCES, '').replace(RANGE, '').trim();
      shared.text = `${shared.text}\n${own}`.trim();
      [open, one] = [[], undefined];
    } else if (role === 'Q') {
      endKey();
      const mark = markOf(words);
      const number = mark?.number || (asked.at(-1)?.number ?? 0) + 1;
      if (number > shared.until) shared = nothing();
      one = {
        titles,
        number,
        stem: mark?.text ?? words,
        before: mark?.before ?? '',
        text: shared.text,
        options: shared.options,
        marked: '',
        answers: ahead,
        explanations: [],
        asides: [],
      };
      ahead = [];
      asked.push(one);
      open.push(one);
    } else if (role === 'O') {
      endKey();
      const [sign = '', tick, letter] = OPTION.exec(text) ?? [];
      if (one && one.options === shared.options) one.options = [];
      const { options } = one ?? shared;
      const label = letter ? letterOf(letter) : (LETTERS[options.length] ?? '');
      const own = unstressed(text.slice(sign.length)).replace(/\s+/g, ' ');
      options.push({ label, text: own.replace(/\s*[;；。|]?\s*$/, '').trim() });
      const isStressed = /\*\*\s*$/.test(text) && !/\*\*.*\*\*/.test(text.slice(sign.length));
      if (one && (tick || isStressed)) one.marked += label;
    } else if (role === 'o') {
      const option = (one ?? shared).options.at(-1);
      if (option) option.text = `${option.text}${isFirst ? ' ' : ''}${unstressed(text)}`.trim();
    } else if (role === 'A') {
      const answer = told(text);
      const each = eachOf(answer, open.length);
      const isWithin = !isFirst && next?.role === 'q' && /[Qq]/.test(parts[at - 1]?.role ?? '');
      isAbove ||= !asked.length && isFirst;
      if (!one || (isFirst && next?.role === 'Q' && !next.isFirst)) ahead.push(answer);
      else if (isWithin && !labelsIn(text).length) {
        one.answers = [[...one.answers, answer.replace(/^[（(]|[）)]$/g, '')].join('；')];
        if (!/[(（【[_]\s*$/.test(one.stem)) one.stem += '____';
        continue;
      } else if (each.length) for (const [place, own] of open.entries()) own.answers.push(each[place] ?? '');
      else one.answers.push(answer);
      open = [];
    } else if (!one) continue;
    else if (role === 'R') one.marked += one.options.at(-1)?.label ?? '';
    else if (role === 'q') one.stem += (isFirst ? '\n' : '') + text;
    else if (role === 'E') one.explanations.push(told(text));
  }
  key.isAhead = false;
  endKey();
  // Where the first answer stands above all questions, and none below the last, it isn't sure which is whose.
  const isShifted = isAbove && !asked.at(-1)?.answers.length;
  for (const one of asked) {
    if (one.marked.length === one.options.length) one.marked = '';
    const answers = isShifted ? [] : one.answers;
    one.answers = answers.map(one.options.length ? choiceIn : (own) => own.replace(/^A\s*[:：.．]\s*/, ''));
  }
  return [{ asked, key: [] }];
}
