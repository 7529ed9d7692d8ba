import type { Line } from './line';

/** Where it leads to on its page, and how deep it lies: 1 for a chapter. */
export type Bookmark = { title: string; level: number; y: number };

/** What stands before the words of a heading or of its bookmark: "第一章", "Chapter 1", "CHAPTER ONE", "A.1". */
const NUMBER =
  /^(?:(?:chapter|appendix|part|section)[a-z]{0,11}|附录|第)?(?:[a-z]?\d+|[a-z]|[ivxlc]+|[一二三四五六七八九十百]+)?(?:章|节|编|篇|部分|讲)?$/;
/** "前 言", or a line's end; "第一章 绪论" and "第 2 节 安装" keep their own. */
const WITHIN_WORDS = /(?<=\p{Script=Han}) (?=\p{Script=Han})(?<!^第(?:\S+| ?\d+ \S) )/gu;
/** A number may have a line of its own, and a long heading two. */
const MOST_LINES = 3;

/** A page on which each bookmark is a heading of one line; one whose words aren't there is put in. */
export function withBookmarks(page: Line[], bookmarks: Bookmark[]) {
  const words = page.map(({ text }) => wordsOf(text));
  const lines: Line[] = [];
  let read = 0;
  for (const { title, level, y } of bookmarks) {
    const below = page.findIndex((line, place) => place >= read && line.y <= y);
    const aim = below < 0 ? page.length : below;
    const found = headingIn(words, aim, wordsOf(title)) ?? headingIn(words, read, wordsOf(title));
    const at = found?.at ?? aim;
    const heading = page.slice(at, at + (found?.count ?? 0));
    const printed = heading
      .map(({ text }) => text)
      .join(' ')
      .trim()
      .replace(WITHIN_WORDS, '');
    const beside = page[at] ?? { left: 0, right: 0, y, size: 0, isBold: false };
    lines.push(...page.slice(read, at));
    const hasNumber = /\d|^[第附]/.test(printed) && printed.length > title.length;
    lines.push({ ...beside, text: hasNumber ? printed : title, level });
    read = at + heading.length;
  }
  return [...lines, ...page.slice(read)];
}

const wordsOf = (text: string) => text.replace(/[^\p{L}\p{N}]/gu, '').toLowerCase();

function headingIn(words: string[], from: number, title: string) {
  for (let at = from; title && at < words.length; at++)
    for (let count = 1; count <= MOST_LINES; count++)
      if (isSame(words.slice(at, at + count).join(''), title)) return { at, count };
}

const isSame = (one: string, other: string) => endsIn(one, other) || (one && endsIn(other, one));
const endsIn = (heading: string, words: string) =>
  heading.endsWith(words) && NUMBER.test(heading.slice(0, heading.length - words.length));
