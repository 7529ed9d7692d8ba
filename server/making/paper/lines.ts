import { asPaper } from '../../reading/question-table';
import { FIGURE } from './marks';

/** "公 元 前 221 年", as scans have it: no two characters stand together. "使用时 ，不应" is put right, too. */
const unspaced = (line: string) =>
  /\p{Script=Han} \p{Script=Han}/u.test(line) && !/\p{Script=Han}{2}/u.test(line)
    ? line.replace(/(?<=\S) (?=\S)/g, '')
    : line.replace(
        /(?<=\p{Script=Han}) (?=[，。、；：？！])|(?<=[A-O]) (?=[，、] [A-O])|(?<=[，。、；：？！]) (?=\p{Script=Han})/gu,
        '',
      );

/** "我的答案: B:80;正确答案: C:443;", "参考答案 C  您选择了 A" */
const CHOSEN_BESIDE =
  /(?:我|你|您|考生|学生)的?(?:答案|作答|选择)\s*[:：].*?(?=正确答案\s*[:：])|(?<=答案.*)\s+(?:我|你|您)的?(?:答案|选择?)了?\s*[:：]?\s*(?:[A-H]+|[√×对错])\s*$/gm;
/** "(单选题, 20分)…我的答案: B" over "20分": what got all its points is right. */
const FULL_POINTS =
  /(题[,，]\s*(\d+(?:\.\d+)?)\s*分[)）](?:(?!题[,，]\s*\d)[\s\S])*?)我的答案([:：].*\n\s*\2\s*分)$/gm;

/** Letters, digits and brackets as wide as Chinese characters, and "⑴". */
const WIDE = /[Ａ-Ｚａ-ｚ０-９［］－⑴-⒇]/g;
/** "l. X   2. V": what scans take for a number, a cross and a tick */
const ONE = /(?<=^|\s)l(?=\s?[.．、]\s)/gm;
const tickFor = (sign: string) => (/v/i.test(sign) ? '√' : '×');
const TICKS = /(?<=\d\s?[.．、]\s*)[VvXx](?=\s+\d{1,3}\s?[.．、]\s*[VvXx√×]|\s*$)/gm;
/** Nothing is told by more of the same, and patterns would take long over it. */
const RUN = /([^\n])\1{200,}/g;
/** "Ⅱ 完形填空", "II. Cloze" */
const ROMAN =
  /^([^\S\n]*(?:問題|第)?)([Ⅰ-Ⅸ]|I{1,3}(?=[.．、])|I?V(?=[.．、])|VI{1,3}(?=[.．、]))[.．、\s][^\S\n]*/gm;
const ROMANS = ['I', 'II', 'III', 'IV', 'V', 'VI', 'VII', 'VIII', 'IX'];
/** Options may be counted in kana: "ア 9  イ 11" */
const KANA = /(?<=^|[\s(（【[:：])[アイウエオ](?=[\s.．、:：)）】\]]|$)/gm;
const latin = (text: string) =>
  text.match(KANA)?.includes('イ')
    ? text.replace(KANA, (sign) => 'ABCDE'['アイウエオ'.indexOf(sign)] ?? '')
    : text;

/** "<summary>点我看答案</summary>" */
const FOLDED = /<summary>.{0,40}?(?:答案|解析|answer).{0,40}?<\/summary>\s*/gi;
/** They only fold answers away, or dress words. */
const FOLDS = /<\/?(?:details|summary|b|i|em|strong|span|font)>/gi;
export const withoutFolds = (text: string) =>
  text
    .replace(FOLDED, '答案：')
    .replace(FOLDS, '')
    .replace(/<br\s*\/?>/gi, '；');

/** Parts the lines of code, of tables and of pictures from the line that they belong to, and from each other. */
export const HELD = '\v';
const CODE = new RegExp(String.raw`\n\s*(\x60{3}[\s\S]*?\n[^\S\n]*\x60{3}.*|${FIGURE})`, 'u');

/** "9. …？" or an option over "> 1）…" and "> 2）…" */
const QUOTED = /^([^\S\n]*(?:\d{1,3}[.．、]|[-*]?\s*[A-H][\s.．、]).*\n)((?:[^\S\n]*>.*(?:\n|$))+)/gm;
const withQuotedAnswers = (text: string) =>
  text.replace(QUOTED, (_, question: string, quoted: string) =>
    /^\s*>\s*(?:答案|\[!|\d{1,3}[.．、])/.test(quoted)
      ? question + quoted
      : `${question}答案：${quoted.replace(/^[^\S\n]*>[^\S\n]?/gm, '')}`,
  );

/** Signs that say the same are written alike, but for those of code. */
export const alike = (text: string) =>
  text
    .split(CODE)
    .map((part, place) => (place % 2 ? `${HELD}${part.replaceAll('\n', HELD)}` : written(part)))
    .join('');
const written = (text: string) =>
  latin(withQuotedAnswers(withoutFolds(text)))
    // Scans take a point for a full stop.
    .replace(/^(\s*(?:[A-H](?=[。·])|\d{1,3}(?=。)))[。·](?=\S)/gm, '$1.')
    .replace(ROMAN, (_, blank: string, sign: string) => {
      const place = ROMANS.indexOf(sign.normalize('NFKC'));
      return `${blank}${'一二三四五六七八九'[place]}、`;
    })
    .replace(RUN, (run) => run.slice(0, 200))
    .replace(WIDE, (sign) => sign.normalize('NFKC'))
    .replace(/^.*$/gm, unspaced)
    .replace(/^(\s*)[-*+] \[ \] /gm, '$1○ ')
    .replace(/^(\s*)[-*+] \[[xX]\] /gm, '$1√ ')
    // Emoji
    .replace(/(?:\d\uFE0F?\u20E3)+/g, (keys) => `${keys.replace(/\D/g, '')}. `)
    .replace(/[✅✓✔☑◉]|\[[xX]\]/g, '√')
    .replace(/\\(?=[_.．、*()（）[\]#|~-])/g, '')
    .replace(/[❌✗✘]/g, '×')
    // "（V）4. …", as photos have it, and "…。（×）5. …", where a line ends the one before
    .replace(/(?<=[(（]\s?)[VvXx](?=\s?[)）][^\S\n]?\d{1,3}[.．、])/g, tickFor)
    .replace(/(?<=[。！？])(?=[(（]\s?[√×]\s?[)）][^\S\n]?\d{1,3}[.．、])/g, '\n')
    // "二.6. ±4" in a key
    .replace(/^([^\S\n]*[一二三四五六七八九十]{1,3}[.．、])[^\S\n]*(?=\d{1,3}[.．、](?!\d))/gm, '$1\n')
    // "点击查看答案" over it
    .replace(/^[^\S\n]*(?:点[击开]|展开|显示)(?:查看)?(?:参考|正确)?答案[^\S\n]*\n\s*/gm, '答案：')
    // "（×）改正：最长"
    .replace(/([(（]\s*[×错]\s*[)）])[^\S\n]*(?=正确[:：]|改[正为成]|应该?[为是])/g, '$1解析：')
    // "> 1. 乙醇" above "> [!success]- 点开" and the answer
    .replace(/^[> \t]*\[!(?:success|check|done|answer)\].*\n[> \t]*/gim, '答案：')
    .replace(/^(?:> ?)+(?=\d{1,3}[.．、)])/gm, '')
    .replace(/[🅰🅱]\uFE0F?/gu, (sign) => (sign.startsWith('🅰') ? 'A' : 'B'))
    .replaceAll('―', '—')
    .replace(/^(问题?[:：])[^\S\n]*(?=[(（]1[)）])/gm, '$1\n')
    .replace(
      /^【?第\s*(\d+)\s*题的?(?:(?:正确)?答案】?[是为]?|选(?![A-H]+吗))\s*[:：]?\s*(?=\S)/gm,
      '$1. 答案：',
    )
    .replace(ONE, '1')
    .replace(TICKS, tickFor)
    .replace(CHOSEN_BESIDE, '')
    .replace(FULL_POINTS, '$1答案$3')
    .replace(/<\/?u>/g, '__');

/** Tables in Markdown or with tabs between their cells. */
const TABLE = /(\n*)(?:(?:^[^\S\n]*\|.*\|[^\S\n]*(?:\n|$)){2,}|(?:^\t?[^\t\n]+\t.*(?:\n|$)){2,})/gm;
/** The cells of a table in Markdown, or with tabs or blanks between them. */
export const rowsOf = (table: string) =>
  table
    .trimEnd()
    .split('\n')
    .map((row) => row.replace(/^\s*\||\|\s*$/g, '').split(/^\s*\|/.test(row) ? '|' : /\t|\s{2,}/))
    .map((row) => row.map((cell) => cell.trim()))
    .filter((row) => !row.every((cell) => /^:?-+:?$/.test(cell)));
/** Asks, answers or is still to be filled in. */
const ASKS = /[?？]|题号|答案|得分|^[(（]?(?:\d{1,3}|[A-O])[)）.．、](?!\d)/;
/** Questions, options and answers as papers print them, and figures held by what they stand below. */
export const withoutTables = (text: string) =>
  text.replace(TABLE, (both, before: string, at: number) => {
    const table = both.slice(before.length).trimEnd();
    const rows = rowsOf(table);
    const cells = rows.flatMap((row) => row.filter(Boolean));
    const areOptions = cells.every((cell) => /^[A-O]\s*[.．、)）]/.test(cell));
    const paper = areOptions ? cells.join('\n') : asPaper(rows, true);
    if (paper) return `${before}${paper}\n`;
    const above = text.slice(text.lastIndexOf('\n', at - 1) + 1, at);
    const isHeld = above && !/^#/.test(above) && !cells.some((cell) => ASKS.test(cell));
    return isHeld ? `${HELD}${table.replaceAll('\n', HELD)}\n` : both;
  });
