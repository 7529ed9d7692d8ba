import { isOfPage } from '../making/study/asides';

/** What a page leads to is named below it: "2023年中考生物复习资料". */
const TITLE =
  /^(?=.*\p{Script=Han})(?:[-·•] ?[^。]{4,60}|(?:#+ |\d{1,2}[\s.、]+)?[^，。；：:=→\t?？]{4,40})$/u;
/** Not the rows of a table, which have bars as well, nor an answer with buttons beside it. */
const isAroundText = (line: string) => !/^\||答案|解析/.test(line) && isOfPage(line.replace(/^#+ /, ''));
/** More lines than its titles don't stand above a text. */
const TITLES = 3;

/**
 * A text that was copied from a web page, without what the page tells of itself: above the text who wrote it and when,
 * below it where else to go. Of a page itself only what stands above may be left.
 */
export function withoutPage(text: string, isPage = false) {
  const lines = text
    .split('\n')
    .map((line) => ({ line, isAround: isAroundText(line), isTitle: TITLE.test(line.trim()) }));
  const last = lines.findLastIndex(({ line, isAround, isTitle }) => line.trim() && !isAround && !isTitle);
  const below = lines.findIndex(({ isAround }, place) => place > last && isAround);
  const told = below < 0 ? lines : lines.slice(0, below);
  let titles = 0;
  const begun = told.findIndex(
    ({ line, isAround }) => !isAround && line.trim() && (line.includes('。') || ++titles > TITLES),
  );
  const above = told.filter(({ isAround }, place) => isAround && place < begun).length;
  const within = told.filter(({ isAround }) => isAround).length - above;
  const others = lines.slice(told.length).filter(({ line }) => line.trim());
  const isSure = 4 * others.filter(({ isAround }) => isAround).length >= others.length;
  // Notes may speak of a website, and a chat tells of each message when it was sent.
  if ((below < 0 && !isPage) || !above || within > above || !isSure) return text;
  const left = told
    .flatMap(({ line, isAround }, place) => (isAround && place < begun ? [] : line))
    .join('\n')
    .trim();
  // "初中生物知识点：人体的消化系统" begins it, and says nothing of what it names.
  return left.replace(/^(?![#\d])[^。\n]{4,60}(?=\n)/, (title) => `${title.replace(/[：:]\s*/g, ' ')}\n`);
}
