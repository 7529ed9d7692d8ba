import { countsOf } from '@/lib/counts';
import { HEADING, titlesBelow } from '../headings';
import { eachOf, SIGN } from '../key';
import { plain } from '../lines';
import { LETTERS, labelsIn, letterOf, markOf, numberIn } from '../marks';
import { type Asked, INTRODUCES, LEAST_TEXT, SHARED_BY, withoutEnds } from '../questions';
import { type Sheet, setOf } from '../sheets';
import type { Part } from './parts';

const OPTION =
  /^[\s*>○◯●□☐•·▪-]*(?:选项\s*|\[ ?\]\s*)?(√|\[[xX√]\])?\s*[*\u2060]*(?:[(（【[]?\s*((?:[A-Oa-o](?![A-Za-z])|[①-⑧甲乙丙丁戊]|[1-8](?=[.．、:：)）】\]\s])))\s*[)）】\]]?\s*[.．、:：]?)?\s*/;
/** "### 1." */
const HEADED = /^\s*#+\s+/gm;
/** "[6～8]" */
const RANGE = /^[(（【[]\d+\D+\d+[)）】\]]$/gm;
const SAYS = /[\p{L}\p{N}√×/]/u;
/** "**北京**", "__北京__" */
const unstressed = (text: string) =>
  plain(text).replace(/\*\*|(?<!_)__(?=[^_\s\d])|(?<=[^_\s\d])__(?!_)/g, '');

/** "> B", "👉 B" */
const POINTER = /^\s*(?:>|=+>|-+>|[→⇒➜▶]|👉)+\s*/u;
/** What stands behind "答案：", "【解析】" or an arrow, also in brackets, if that begins the text. */
function told(text: string) {
  const words = unstressed(text).replace(POINTER, '').trim();
  const [label] = labelsIn(words);
  if (!label || /[\p{L}\p{N}]/u.test(words.slice(0, label.from))) return words;
  const own = words.slice(label.to).trim();
  return /^[^(（]*[)）]$/.test(own) ? own.slice(0, -1) : own;
}
/** "展开解答 正确选项：C" */
function choiceIn(answer: string) {
  const at = answer.search(/(?<![A-Za-z])(?:[A-O]{1,8}|[a-h])(?![A-Za-z'’])|[①-⑧]/);
  return at > 0 && at < 16 ? answer.slice(at) : answer;
}

/** "问题", between a text and what is asked about it */
const QUESTIONS = /^[\s#*【[(（]*(?:问题|要求|设问)[\s*】\])）:：]*$/;
const isPoint = (text: string) => Boolean(markOf(text.trim())?.shape.startsWith('('));
/**
 * Whatever else a part was taken for: what stands on a line behind "答案：" is the answer, and what stands between "回答1～5题"
 * and the first of them is what they are about.
 */
function joined(parts: Part[]) {
  // What nothing names answers a question only where it answers most below a heading, and no key does.
  const isBare = ({ role, text }: Part) =>
    role === 'A' && !SIGN.test(text) && !labelsIn(text).length && !POINTER.test(text);
  const isKeyed = parts.some(({ role }) => role === 'K');
  let heading = 0;
  const headings = new Map(parts.map((part) => [part, part.role === 'H' ? ++heading : heading]));
  const below = (way: (part: Part) => boolean) =>
    countsOf(parts.filter(way).map((part) => headings.get(part)));
  const [asked, bare] = [below(({ role }) => role === 'Q'), below(isBare)];
  const areBare = (part: Part) => {
    const heading = headings.get(part);
    return !isKeyed && 2 * (bare.get(heading) ?? 0) >= (asked.get(heading) ?? Number.POSITIVE_INFINITY);
  };
  const roleOf = (part: Part, next?: Part) => {
    if (/[OH]/.test(part.role) && POINTER.test(part.text)) return 'A';
    // What stands above options asks, unless it is surely a heading.
    const isAsked = part.role === 'H' && next?.role === 'O' && !HEADING.test(unstressed(part.text));
    if (isAsked && asked.size) return 'Q';
    return isBare(part) && !areBare(part) ? 'q' : part.role;
  };
  const done: Part[] = [];
  let isAbout = false;
  for (const [at, part] of parts.entries()) {
    const last = done.at(-1);
    const next = parts.slice(at + 1).find(({ role, text }) => !/[qAEX]/.test(role) || labelsIn(text).length);
    if (QUESTIONS.test(part.text)) {
      if (last?.role === 'Q') last.role = 'T';
      continue;
    }
    const line = `${part.isFirst ? '' : parts[at - 1]?.text.split('\n').at(-1)}${part.text}`;
    const hasPoints = next?.role === 'Q' && isPoint(next.text) && !isPoint(part.text);
    if (/[QT]/.test(part.role) && (hasPoints || !part.text.replace(INTRODUCES, '').trim())) isAbout = true;
    else if (/[QO]/.test(part.role)) isAbout = false;
    else if (/[HT]/.test(part.role) && SHARED_BY.test(part.text)) isAbout = true;
    const isLabelled = last?.role === 'A' && !part.isFirst && labelsIn(last.text).length;
    if (
      last &&
      isLabelled &&
      (/[qAOoRX]/.test(part.role) || (part.role === 'E' && !labelsIn(part.text).length) || !told(last.text))
    )
      last.text += part.text;
    // "**" says nothing, and "我的答案：B" nothing for sure.
    else if (!/[OA]/.test(part.role) || (SAYS.test(part.text) && labelsIn(line).at(-1)?.field !== 'chosen'))
      done.push({ ...part, role: isAbout ? 'T' : roleOf(part, parts[at + 1]) });
  }
  return done;
}

type Shared = Pick<Asked, 'text' | 'options'> & { number: number; until: number };
const nothing = (): Shared => ({ number: 0, text: '', options: [], until: Number.POSITIVE_INFINITY });

/** "（1）…（2）…" below "5. 阅读材料" are one question to a key. */
function together(asked: Asked[], below: Map<Asked, Shared>) {
  const done: Asked[] = [];
  for (const one of asked) {
    const shared = below.get(one);
    const last = done.at(-1);
    const stem = `（${one.number}）${one.stem}`;
    if (!shared) done.push(one);
    else if (last && below.get(last) === shared) last.stem += `\n${stem}`;
    else {
      const whole = { ...one, number: shared.number, stem };
      below.set(whole, shared);
      done.push(whole);
    }
  }
  return done;
}

/** The questions of a paper with their answers, as its parts have it. */
export function sheetsOf(printed: Part[]): Sheet[] {
  const parts = joined(printed);
  let asked: Asked[] = [];
  const sheets: Sheet[] = [{ asked, key: [] }];
  const set = setOf(parts[0]?.text);
  let titles: string[] = [];
  let shared = nothing();
  /** The question that goes on; none below a heading or a text. */
  let one: Asked | undefined;
  /** Those that nothing has answered yet. */
  let open: Asked[] = [];
  /** Answers that stand in front of their question. */
  let ahead: string[] = [];
  const below = new Map<Asked, Shared>();
  let isAbove = false;
  /** Of a question's options either all have letters, or none. */
  let areLettered = false;
  let isKey = false;
  let isOther = false;
  const endKey = () => {
    if (isKey && asked.length) {
      asked = [];
      sheets.push({ asked, key: [] });
    }
    isKey = false;
  };
  for (const [at, { role, text, isFirst, isApart }] of parts.entries()) {
    const words = unstressed(text).replace(HEADED, '').trim();
    const next = parts[at + 1];
    // A heading belongs to what stands below it.
    const begun = role === 'H' ? parts.slice(at).find(({ role }) => !/[HX]/.test(role))?.role : undefined;
    if (begun && /[QT]/.test(begun)) endKey();
    isKey ||= begun === 'K';
    const { key } = sheets.at(-1) as Sheet;
    if (role === 'H') isOther = Boolean(set && setOf(text) && set !== setOf(text));
    isKey ||= role === 'K';
    if (isKey && (role === 'H' ? HEADING.test(words) : /[KA]/.test(role)) && !isOther)
      key.push(words.replace(/\n[|\s:-]+(?=\n)/g, ''));
    else if (isKey && (/[kaoq]/.test(role) || (role === 'E' && /^\W*\d+\W*$/.test(key.at(-1) ?? ''))))
      key.push(`${key.pop() ?? ''}${isFirst ? '\n' : ''}${text}`);
    else if (isKey && /[KHAEX]/.test(role)) continue;
    else if (role === 'H') {
      titles = titlesBelow(titles, words);
      // "Answer the questions below." stands between a text and what is asked about it.
      if (one) shared = nothing();
      [open, one] = [[], undefined];
    } else if (role === 'T') {
      endKey();
      if (one) shared = nothing();
      const [, , to] = SHARED_BY.exec(words) ?? [];
      if (to) shared.until = numberIn(to);
      shared.number ||= markOf(words)?.number || 0;
      const own = words.replace(INTRODUCES, '').replace(RANGE, '').trim();
      // "80分及格。"
      if (!to && !asked.length && own.length < LEAST_TEXT && parts[at + 1]?.role === 'Q') continue;
      shared.text = `${shared.text}\n${own}`.trim();
      [open, one] = [[], undefined];
    } else if (role === 'Q') {
      endKey();
      const mark = markOf(words.replace(/^(\D{0,8}\d{1,3}\D{0,2})\n/, '$1. '));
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
      if (shared.number && mark?.shape.startsWith('(')) below.set(one, shared);
      asked.push(one);
      open.push(one);
    } else if (role === 'O') {
      endKey();
      const [begin = '', tick, letter] = OPTION.exec(text) ?? [];
      // "A" below an empty line begins the next options that questions share.
      if (isApart && one?.options.length && one.options === shared.options) {
        shared = nothing();
        one = undefined;
      }
      if (one && one.options === shared.options) one.options = [];
      const { options } = one ?? shared;
      const inTurn = LETTERS[options.length] ?? '';
      // "3 个月" isn't the third option where none was counted before it.
      const isNumber = /\d/.test(letter ?? '') && letterOf(letter ?? '') !== inTurn;
      if (!options.length) areLettered = Boolean(letter);
      const isWord = isNumber || !areLettered;
      const sign = isWord && letter ? begin.slice(0, begin.indexOf(letter ?? '')) : begin;
      const label = letter && !isWord ? letterOf(letter) : inTurn;
      const own = unstressed(text.slice(sign.length)).replace(/\s+/g, ' ');
      options.push({ label, text: own.trim() });
      const isStressed = /\*\*\s*$/.test(text) && !/\*\*.*\*\*/.test(text.slice(sign.length));
      if (one && (tick || isStressed)) one.marked += label;
    } else if (role === 'o') {
      const option = (one ?? shared).options.at(-1);
      if (option) option.text = `${option.text}${isFirst ? ' ' : ''}${unstressed(text)}`.trim();
      else if (one) one.stem += text;
    } else if (role === 'A') {
      const answer = told(text);
      const each = eachOf(answer, open.length);
      // "（答案：上海）"
      if (one && labelsIn(text).length) one.stem = one.stem.replace(/\s*[(（【[]\s*$/, '');
      const isWithin = !isFirst && next?.role === 'q' && /[Qq]/.test(parts[at - 1]?.role ?? '');
      isAbove ||= !asked.length && isFirst && sheets.length < 2;
      if (!one || (isAbove && isApart) || (isFirst && next?.role === 'Q' && !next.isFirst))
        ahead.push(answer);
      else if (isWithin && !labelsIn(text).length) {
        const [, own = answer, after = ''] = /^__(.+?)__(.*)$/.exec(text) ?? [];
        one.answers = [[...one.answers, own.replace(/^[（(]|[）)]$/g, '')].join('；')];
        if (!/[(（【[_]\s*$/.test(one.stem)) one.stem += '____';
        one.stem += after;
        continue;
      } else if (each.length) for (const [place, own] of open.entries()) own.answers.push(each[place] ?? '');
      else one.answers.push(answer);
      open = [];
    } else if (!one) continue;
    else if (role === 'R') one.marked += one.options.at(-1)?.label ?? '';
    // Reasons stand below what they are for.
    else if (
      role === 'q' ||
      (role === 'E' && !one.options.length && !one.answers.length && !labelsIn(text).length)
    )
      one.stem += (isFirst ? '\n' : '') + text;
    else if (role === 'E') one.explanations.push(told(text));
  }
  // Where the first answer stands above all questions, and none below the last, it isn't sure which is whose.
  const all = sheets.flatMap((sheet) => sheet.asked);
  const isShifted = isAbove && !all.at(-1)?.answers.length;
  for (const one of all) {
    if (one.marked.length === one.options.length) one.marked = '';
    one.options = withoutEnds(one.options);
    const answers = isShifted ? [] : one.answers;
    one.answers = answers.map(one.options.length ? choiceIn : (own) => own.replace(/^A\s*[:：.．]\s*/, ''));
  }
  return sheets.map(({ asked, key }) => ({ asked: key.length ? together(asked, below) : asked, key }));
}
