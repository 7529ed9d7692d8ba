import { STRESS } from '@/lib/markdown';

/** "### 1." */
const HEADED = /^\s*#+\s+/gm;
const STRESSED = new RegExp(
  String.raw`(\x60{3}[\s\S]*\x60{3})|(?<!\x60)\x60(?!\x60)|${STRESS}|(?<![_\d])__(?=[^_\s\d])|(?<=[^_\s\d])__(?!_)`,
  'gm',
);
/** "**北京**", "__北京__", "`open()`", but not in code */
export const unstressed = (text: string) => text.replace(STRESSED, '$1');

export const wordsOf = (text: string) =>
  unstressed(text)
    .replace(HEADED, '')
    // "| 4 | 北京 |", "*Answer: c*"
    .replace(/^[\s|]+|[\s|]+$/g, '')
    .replace(/^\*([^*]+)\*$/, '$1');

/** Of which type a question is. */
export const KIND = `(?:(?:单(?!位)项?|多项?|不定项|最佳|配伍|综合分析)选?(?:选择)?|选择|判断(?:正误|并?改错)?|正误判断|填空|简答|问答|名词解释|论述|辨析|(?:材料|案例)分析|计算(?:分析)?|翻译|改错)`;
/** What names options or judges: "B", "A、C", "√", and of "ABC  D属于财政政策" only "ABC". */
export const SIGNED = String.raw`(?:[A-O](?:[^\S\n]*(?:[,，、;；|][^\S\n]*)?[A-O](?!(?<=\s[A-O])[\u4e00-\u9fff]))*(?![A-Za-z\d项选])|[√×]|(?:对|错误?|正确|[Tt]rue|TRUE|[Ff]alse|FALSE|T|F)(?![A-Za-z\d\u4e00-\u9fff]))`;

export const LETTERS = 'ABCDEFGHIJKLMNO';
const OTHERS = '12345678①②③④⑤⑥⑦⑧甲乙丙丁戊己庚辛アイウエオ';
/** "2", "②" and "乙" mark options as "B" does. */
export const letterOf = (sign: string) =>
  OTHERS.includes(sign) ? (LETTERS[OTHERS.indexOf(sign) % 8] ?? '') : sign.toUpperCase();

export const JOINED = '[A-O①-⑧](?:(?:[^\\S\\n]|[,，、;；.．|/＋+&和及与])+[A-O①-⑧])+';
const NOTHING_ELSE = new RegExp(`^\\s*[(（【[]?\\s*${JOINED}\\s*[)）】\\]]?\\s*$`);
/** "A、C、D" and "（② ①）" say the same as "ACD" and "（②①）", but "A/C" isn't sure. */
export const together = (text: string) =>
  NOTHING_ELSE.test(text) && !text.includes('/') ? text.replace(/[^A-O①-⑧()（）【】[\]]/g, '') : text;
/** Nothing begins within these. */
export const IN_BRACKETS = `(?<=(?<!\\w)[(（【[][^\\S\\n]*)${JOINED}(?=[^\\S\\n.．。]*[)）】\\]])`;

export const NUMERAL = '(?:\\d{1,3}|[①-⑳]|[一二三四五六七八九十]{1,3})';
const CHINESE = '零一二三四五六七八九';
export function numberIn(numeral: string) {
  if (/^\d/.test(numeral)) return Number(numeral);
  if (/^[①-⑳]/.test(numeral)) return numeral.charCodeAt(0) - 0x2460 + 1;
  const [tens = '', ones = ''] = numeral.includes('十') ? numeral.split('十') : ['零', numeral];
  return (tens ? CHINESE.indexOf(tens) : 1) * 10 + (ones ? CHINESE.indexOf(ones) : 0);
}

/** What counts something at the front of a line: "1.", "a)", "（2）", "第3题", "⑥", "四、", "问：". */
export type Mark = {
  /** Written alike, whatever it counts to. */
  shape: string;
  /** NaN where it only says that something begins. */
  number: number;
  /** What stands behind it. */
  text: string;
};
const MARK = new RegExp(
  [
    // "（ ）1." and "____ 1." whose answer was taken out, "★1.", "Q3", "例1", "【变式2】"
    String.raw`^(?:(?:[(（【[]\s*[)）】\]]|_{2,})\s*)?[^\p{L}\p{N}(（【[“"'《_-]*[(（【[]?`,
    // "情景一：", "业务1  ", "P001、"
    String.raw`(?:(?:试题|题目?|第|典?例题?|变式|练习|案例|[问問Q])?|(?:\p{Script=Han}{1,3}|[A-Z])(?=${NUMERAL}(?:\s*[.．、:：)）】\]]|\s{2})))\s*`,
    // "（1）", "1/20", "1." or "1 ", but neither "16周岁" nor "1.5米" nor "3:1"
    String.raw`(?:(?<=[(（【[]\s*)(${NUMERAL})\s*[)）】\]]|(${NUMERAL})(?:\s*/\s*\d+)?(?:\s*(?:[、)）】\]题问→]|[,，](?!\s*\d))|(?=[(（]1[)）])|\s*[.．:：](?!\d{1,2}(?!\d))|(?=\n)|(?<=\d)(?=\s|$)|(?<=[①-⑳])))`,
    String.raw`\s*[.．、:：，|]?\s*`,
  ].join(''),
  'u',
);
const UNCOUNTED = /^(?:(?:问题?|Q|题[干目])\s*[:：]|[●★☆◆■▲])\s*/i;

export function markOf(line: string): Mark | undefined {
  const [, letter = '', words = ''] = /^([a-h])\s*[)）]\s*(.*)/s.exec(line) ?? [];
  if (letter) return { shape: 'a', number: LETTERS.indexOf(letterOf(letter)) + 1, text: words };
  const [sign, inBrackets, alone = ''] = MARK.exec(line) ?? UNCOUNTED.exec(line) ?? [];
  if (!sign) return;
  const numeral = inBrackets ?? alone;
  const script = /\d/.test(numeral) ? '1' : /[①-⑳]/.test(numeral) ? '①' : '一';
  const number = numeral ? numberIn(numeral) : Number.NaN;
  return { shape: (inBrackets ? '(' : '') + script, number, text: line.slice(sign.length) };
}

/** "5.1.1m" and "5更上一层楼" behind the fourth: whoever knows that something begins there counts on. */
export function countedOn(line: string, last: number): Mark | undefined {
  const [, count] = /^(\d{1,3})(?![\d%℃])/.exec(line) ?? [];
  const number = [last + 1, 1].find((next) => String(next) === count);
  return number
    ? { shape: '1', number, text: line.slice(`${number}`.length).replace(/^[.．]/, '') }
    : undefined;
}

/** What stands behind a label: the answer, its reasons, or what somebody chose, which may be wrong. */
export type Field = 'answer' | 'explanation' | 'chosen';
/** "参考答案", "5～7答案" */
const ANSWERS = String.raw`(?:\d{1,3}[-~～–—至到]\d{1,3})?\p{Script=Han}{0,4}答案|答え|正[解答]|正确选项|[正应]选|(?:答题)?要点|参考(?:译文|范文|表述|示例|回答)?|答|(?:Correct\s+|Your\s+|My\s+)?Answers?|Ans|Keys?|Corrigé|Lösung(?:en)?|A\d{1,3}(?=\s*[:：])`;
const EXPLAINS =
  '(?:答案|试题|本题|名师|参考)?(?:解析|详解|分析|解释|点拨|点评|思路|技巧|考点|知识点|提示)|解答?|Explanation|Analysis';
const CHOOSES = '(?:我|你|您|考生|学生|本人)的?(?:选择?|作答|答题|回答|选项)|[错误]选';
const NAMES = `(?:${CHOOSES}|${EXPLAINS}|${ANSWERS})(?:要点|提示|示例|[及与和、]?(?:解析|详解)|[是为选了])*`;
const LABEL = new RegExp(
  [
    // "【答案】" may stand anywhere, "参考答案：" behind something else, and "答案" only in front or before a sign.
    String.raw`[【[『「]\s*${NAMES}\s*[】\]』」]\s*[:：]?`,
    String.raw`(?<=^|[\s。；;？?(（]|\d\.)[√\p{So}]?\s*${NAMES}\s*(?:[:：]|(?=[(（【[“]?\s*${SIGNED})|(?<![a-z])$)`,
    String.raw`^(?:故?选(?=\s*[A-H①-⑧])|答案(?=\s))`,
    String.raw`答案\s*[:：](?=\s*${SIGNED})`,
  ].join('|'),
  'giu',
);
const [CHOSEN, EXPLAINING] = [
  /我|你|您|考生|学生|本人|错选|误选|your|my/i,
  new RegExp(`^[【[『「\\s]*(?:${EXPLAINS})`, 'i'),
];
/** What all labels hold; most lines hold none. */
const HINT = /[答选解析详参正要点思技考知提借]|ans|key|expl|anal|A\d/i;

/** The labels within a line. */
export const labelsIn = (line: string) =>
  HINT.test(line)
    ? Array.from(line.matchAll(LABEL), ({ 0: label, index }) => ({
        field: (CHOSEN.test(label) ? 'chosen' : EXPLAINING.test(label) ? 'explanation' : 'answer') as Field,
        from: index,
        to: index + label.length,
      }))
    : [];

/** "> B", "👉 B", "A：B" */
const POINTER = /^\s*(?:>|=+>|-+>|[→⇒➜▶]|👉|A\s*[:：])+\s*/u;
/** What stands behind "答案：", "【解析】" or an arrow, if that begins the text. */
export function told(text: string) {
  const words = wordsOf(text);
  const rest = words.replace(POINTER, '').trim();
  const [label] = labelsIn(rest);
  const isNamed = label && !/[\p{L}\p{N}]/u.test(rest.slice(0, label.from));
  const own = isNamed ? rest.slice(label.to).trim() : rest;
  const [, within] = /^[(（]([^()（）]*)[)）]$/.exec(own) ?? [];
  // "答：（自己组织语言）" is only a remark.
  if (within && own !== words && within.length > LONGEST_SIGN) return '';
  return within ?? own.replace(/^[(（]\s*(?=[^)）\]]*$)|(?<=^[^(（[]*)[)）]$/g, '');
}
const LONGEST_SIGN = 4;

/** The numbers of the gaps in a text: "makes them more __26__ .", "（31）" */
export function gapsIn(text: string) {
  const gaps = text.matchAll(/[_＿(（【[]\s*(\d{1,3})\s*[_＿)）】\]]/g);
  const numbers = Array.from(gaps, ([, number]) => Number(number));
  const areCounted = numbers.every((number, at) => number === (numbers[0] ?? 0) + at);
  return numbers.length > 2 && areCounted ? numbers : [];
}

/** What "（1）…（2）…" and "①…②…" tell one by one. */
export function pointsIn(text: string) {
  const marks: RegExpExecArray[] = [];
  const isCircled = /①|[(（]1[)）]/.exec(text)?.[0] === '①';
  for (const one of text.matchAll(isCircled ? /([①-⑨])/g : /(?:(?<![A-Za-z])\(|（)(\d)[)）]/g))
    if (numberIn(one[1] ?? '') === marks.length + 1) marks.push(one);
  return marks.map(({ 0: sign, index }, place) =>
    text.slice(index + sign.length, marks[place + 1]?.index).trim(),
  );
}

/** A sign that stands for a picture while a paper is read. */
export const FIGURE = '[\\u{10f000}-\\u{10f80f}]';
