import { between, unwrapped } from '@/lib/library/unwrapped';
import { typedWordsOf, wordsOf } from '../making/study/words';

/** Two letters are as wide as a Chinese character. */
const widthOf = (line: string) => line.trim().replace(/[ -~]{2}/g, '-').length;
/** So wide is a line that was broken, beside the widest but few. */
const FULL = 0.8;
function fullFrom(lines: string[]) {
  const widths = lines.flatMap((line) => widthOf(line) || []).sort((one, other) => one - other);
  return FULL * (widths[Math.floor(widths.length * 0.85)] ?? 0);
}

const END = /\p{Script=Han}{1,6}$/u;
const BEGINNING = /^\p{Script=Han}{1,4}/u;
/** Whether a line ends within a word, or in one that leads to another: "抵抗" above "力强", "所以对" above others. */
function isCut(end: string, beginning: string) {
  if (/^[pc]/.test(wordsOf(end).at(-1)?.tag ?? '')) return true;
  const [before, after] = [end.slice(-4), beginning];
  let place = 0;
  return typedWordsOf(before + after).some(({ word }) => {
    const from = place;
    place += word.length;
    return from < before.length && place > before.length;
  });
}

/** Whether a line surely goes on in the next. */
export function isCutOff(line: string, next: string) {
  const [[end] = [], [beginning] = []] = [END.exec(line.slice(-6)) ?? [], BEGINNING.exec(next) ?? []];
  return !!end && !!beginning && isCut(end, beginning);
}

/** "2.1 细胞膜" and "1A410000 工程经济" end where they like. */
const SECTION = /^\d{1,2}[A-Z.]\d[\d.]*\s/;
/** "标准答案：A" goes on with nothing. */
const FIELD = /^[^\s，。:：]{1,6}[:：]/;
/** So many of the lines that could go on surely do. By chance two may. */
const [SURE, LEAST, ENOUGH] = [0.2, 2, 200];
const MOST = 0.7;
/** A list has short lines, too, and its lines end with a word. */
function isBroken(text: string) {
  const lines = text.split('\n').map((line) => line.trim());
  const borders = lines.flatMap((line, place) => {
    const before = lines[place - 1] ?? '';
    const [[end] = [], [beginning] = []] = [END.exec(before.slice(-6)) ?? [], BEGINNING.exec(line) ?? []];
    return end && beginning && !FIELD.test(line) && !SECTION.test(before) ? { before, end, beginning } : [];
  });
  const full = fullFrom(lines);
  const open = borders.filter(({ before }) => widthOf(before) >= full).slice(0, ENOUGH);
  if (open.length < MOST * Math.min(borders.length, ENOUGH)) return false;
  const { length } = open.filter(({ end, beginning }) => isCut(end, beginning));
  return length >= LEAST && length >= SURE * open.length;
}

/** "— 12 —", "扫描 · 第2页/共2页" */
const PAGE = /^[^\p{L}\p{N}]*\d{1,4}[^\p{L}\p{N}]*$|^[^，。见]{0,16}第\s*\d+\s*页[^，。]{0,8}$/u;
/** "88          儿童发展心理学", "第四章  认知          ·87·" */
const HEAD =
  /^(?:[-–—·]?\d{1,4}[-–—·]?\s{3,}(\S.*)|(\S.*?)\s{3,}[^\p{L}\p{N}]*(?:第\s*)?\d{1,4}(?:\s*页)?[^\p{L}\p{N}]*)$/u;
const CHAPTER = /^第.{1,3}[章节编篇]/;
const STOPS = /[。！？；：.!?;:]$/;

/** Without what stands at the edges of pages; a sentence goes on in the next line. The first head names the text. */
function withoutPages(text: string) {
  const lines = text.split('\n').map((line) => line.trimEnd());
  const written: string[] = [];
  let isNewPage = false;
  for (const [place, line] of lines.entries()) {
    const isApart = !lines[place - 1] && !lines[place + 1];
    const [, after, before] = (isApart && HEAD.exec(line.trim())) || [];
    const head = after ?? before ?? '';
    const isNamed = !!head && (CHAPTER.test(head) || !written.some(Boolean));
    if (isNamed) written.push(head);
    else if (head || PAGE.test(line.trim())) {
      while (written.at(-1) === '') written.pop();
      isNewPage = true;
    } else if (line || !isNewPage) {
      if (isNewPage && STOPS.test(written.at(-1) ?? '')) written.push('');
      written.push(line);
      isNewPage = false;
    }
  }
  return written.join('\n');
}

/** It begins something of its own: "2. 鞭毛", "（1）…", "[手写] …", a heading or a row. */
const OWN =
  /^(?:\d{1,2}[.、．）)](?!\d)|[（([【①-⑳#|>*+•·-]|[一二三四五六七八九十]{1,3}、|[A-Za-z][.．、]|第.{1,3}[章节编篇条])/;

/** A heading or a row ends with its line. */
const APART = /^[#|]/;
/** Joins what goes on in the next line. */
function joined(text: string) {
  const lines = text.split('\n');
  const full = fullFrom(lines);
  const written: string[] = [];
  for (const [place, line] of lines.entries()) {
    const [last, words] = [lines[place - 1]?.trim() ?? '', line.trim()];
    const isFull = widthOf(last) >= (STOPS.test(last) ? full / FULL - 1 : full);
    const isOwn = !words || OWN.test(words) || SECTION.test(words) || /^(?:\s{2}|\u3000)|\S\s{3}/.test(line);
    const whole = last && !APART.test(last) && isFull && !isOwn ? (written.pop() ?? '') : '';
    written.push(whole ? whole + between(whole, words) + words : line);
  }
  return written.join('\n');
}

/** "麻    黄" and "第八章  解  表  药": headings are set wide, and so is a row beside others. */
const SET_WIDE =
  /(?=\p{Script=Han}\s)(?<=^\s*|\s{2})\p{Script=Han}(?:(?:[^\S\n]{2,}|\u3000)\p{Script=Han}){1,7}(?=\s{3}|$)/gu;
const COLUMNS = /\S(?:\s{2,}|\u3000)\S/;
const withWholeHeadings = (text: string) =>
  text
    .split('\n')
    .map((line, place, lines) =>
      [lines[place - 1], lines[place + 1]].some((beside = '') => COLUMNS.test(beside))
        ? line
        : line.replace(SET_WIDE, (heading) => heading.replace(/\s+/g, '')),
    )
    .join('\n');

/** A text whose lines go on as they did before a photo, a scan or a narrow column broke them within words. */
export function withWholeLines(written: string) {
  const text = withWholeHeadings(written);
  if (!isBroken(text)) return text;
  const paged = withoutPages(text);
  return isBroken(unwrapped(paged)) ? joined(paged) : paged;
}
