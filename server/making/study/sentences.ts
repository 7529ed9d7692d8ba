import { isFence } from '@/lib/markdown';

/** A paragraph with the items that are listed below it, all without their marks. */
export type Passage = { text: string; items: string[] };

export const ITEM = /^(?:[-*+•●▪·]\s+|\d+[.、)）]\s*(?!\d)|[（(][\d一二三四五六七八九十]+[)）]\s*|[①-⑳]\s*)/;
const UNREAD = /^(?:[-=*_]{3,}|\|.*|\$\$.*)$/;
const ENDED = /[。！？.!?；;：:”"）)]$/;
/** Lines of a page are as long as this before they go on in the next. */
const WRAPPED = 18;

/** On a page a Chinese character is as wide as two letters. */
const widthOf = (line: string) => (line.length + count(line, /[^\0-ÿ]/g)) / 2;

/** "寒流：…", "北海道渔场 日本暖流", "take part in 参加" */
const IN_NOTES = /^[^，。：]{1,12}：|\p{Script=Han} +\p{Script=Han}|^[a-z][ -~’]* \p{Script=Han}[^A-Za-z]*$/u;

/** Whether lines end where the page did: a good part of them are as long as any, and end in the middle. */
export function isWrapped(all: string[]) {
  const lines = all.filter((line) => !ITEM.test(line.trim()));
  const width = lines.reduce((most, line) => Math.max(most, widthOf(line)), 0);
  const full = lines.filter(
    (line) => widthOf(line) >= Math.max(WRAPPED, 0.9 * width) && !ENDED.test(line) && !IN_NOTES.test(line),
  );
  return full.length > 1 && full.length * 4 >= lines.filter((line) => line.trim()).length;
}

export function passagesOf(text: string): Passage[] {
  const passages: Passage[] = [];
  const isOfPage = isWrapped(text.split('\n'));
  let isCode = false;
  let goesOn = false;
  let isApart = false;
  for (const raw of text.split('\n').map((line) => line.trim())) {
    if (isFence(raw)) isCode = !isCode;
    if (!raw || isCode || isFence(raw) || UNREAD.test(raw)) {
      goesOn = false;
      isApart ||= /^-{3,}$/.test(raw);
      continue;
    }
    const isItem = ITEM.test(raw);
    const line = plain(raw.replace(ITEM, ''));
    let last = passages.at(-1);
    if (!last || isApart || (!isItem && !goesOn)) {
      isApart = false;
      last = { text: isItem ? '' : line, items: [] };
      passages.push(last);
      if (isItem) last.items.push(line);
    } else if (isItem) last.items.push(line);
    else if (last.items.length) last.items.push(`${last.items.pop()} ${line}`);
    else last.text += ` ${line}`;
    goesOn = isOfPage && widthOf(line) >= WRAPPED && !ENDED.test(line);
  }
  return passages.map(({ text, items }) => ({
    text: closedUp(text),
    items: items.map(closedUp).filter(Boolean),
  }));
}

/** "第十条　建立劳动关系，应当订立书面劳动合同。" */
const ARTICLE = /^\**第[\d一二三四五六七八九十百千零]+条(?:之[一二三四五六七八九十]+)?\**[ 　]+/gm;
export const withoutNumbers = (text: string) => text.replace(ARTICLE, '');
/** "正当防卫（第二十条）" */
const REFERENCE = /（(?:参见|见)?第[\d一二三四五六七八九十百千零]+[条章节页][^（）]{0,20}）/g;

const plain = (line: string) =>
  withoutNumbers(line)
    .replace(REFERENCE, '')
    .replace(/!\[[^[\]]*\]\([^()]*\)/g, '')
    .replace(/\[([^[\]]*)\]\([^()]*\)/g, '$1')
    .replace(/^>(?!\d)\s*/, '')
    .replace(/\*\*|`+|~~+|(?<![*\d ])\*(?![*\d ])|^\*(?=\S)/g, '');

const closedUp = (text: string) =>
  text
    .replace(/\s+/g, ' ')
    .replace(/(?<=[\p{Script=Han}，。；：、]) (?=[\p{Script=Han}“《])/gu, '')
    .trim();

const SENTENCE =
  /[^。！？!?；;]*?(?:(?<!\b(?:Dr|Mr|Mrs|Ms|St|Prof|No|Fig|vs|[A-Z]))\.(?=\s+[A-Z“"])|\.(?=\s+(?:The|An?|It|In|This|These|They|When|If|But|He|She|We)\b)|[。！？!?；;]+[”’」』）)]*|$)/g;
const count = (text: string, characters: RegExp) => text.match(characters)?.length ?? 0;
const isOpen = (text: string) => count(text, /[“《（(]/g) > count(text, /[”》）)]/g);

/** A bracket that closes later than this was forgotten. */
const LONGEST_QUOTE = 200;

/** The sentences of a line. Nothing is cut within quotes or brackets. */
export function sentencesOf(line: string): string[] {
  const sentences: string[] = [];
  let open = '';
  for (const [part] of line.matchAll(SENTENCE)) {
    open += part;
    if (!open.trim() || (part && open.length < LONGEST_QUOTE && isOpen(open))) continue;
    sentences.push(open.trim());
    open = '';
  }
  return open.trim() ? [...sentences, open.trim()] : sentences;
}

/** How long a text is to read, in Chinese characters. */
export const lengthOf = (text: string) => (/\p{Script=Han}/u.test(text) ? text.length : text.length / 2.5);
