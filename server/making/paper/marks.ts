import { STRESS } from '@/lib/markdown';

/** "### 1." */
const HEADED = /^\s*#+\s+/gm;
const STRESSED = new RegExp(
  String.raw`(\x60{3}[\s\S]*\x60{3})|(?<!\x60)\x60(?!\x60)|${STRESS}|(?<![_\d])__(?=[^_\s\d])|(?<=[^_\s\d])__(?!_)`,
  'gm',
);
/** "**北京**", "__北京__", "`open()`", but not in code */
export const unstressed = (text: string) => text.replace(STRESSED, '$1');

export const wordsOf = (text: string) => unstressed(text).replace(HEADED, '').trim();

/** Of which type a question is. */
export const KIND = `(?:(?:单(?!位)项?|多项?|不定项|最佳|配伍|综合分析)选?(?:选择)?|选择|判断(?:正误|并?改错)?|正误判断|填空|简答|问答|名词解释|论述|辨析|(?:材料|案例)分析|计算(?:分析)?|翻译|改错)`;
/** What names options or judges: "B", "A、C", "√", and of "ABC  D属于财政政策" only "ABC". */
export const SIGNED = String.raw`(?:[A-O](?:[^\S\n]*(?:[,，、;；|][^\S\n]*)?[A-O](?!(?<=\s[A-O])[\u4e00-\u9fff]))*(?![A-Za-z\d项选])|[√×]|(?:对|错误?|正确|[Tt]rue|TRUE|[Ff]alse|FALSE|T|F)(?![A-Za-z\d\u4e00-\u9fff]))`;

export const LETTERS = 'ABCDEFGHIJKLMNO';
const OTHERS = '12345678①②③④⑤⑥⑦⑧甲乙丙丁戊';
/** "2", "②" and "乙" mark options as "B" does. */
export const letterOf = (sign: string) =>
  OTHERS.includes(sign) ? (LETTERS[OTHERS.indexOf(sign) % 8] ?? '') : sign.toUpperCase();

const JOINED = '[A-O①-⑧](?:(?:[^\\S\\n]|[,，、;；.．|/＋+&和及与])+[A-O①-⑧])+';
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

/** What counts something at the front of a line: "1.", "（2）", "第3题", "⑥", "业务（4）", "1-2", "问：". */
export type Mark = {
  /** Written alike, whatever it counts to. */
  shape: string;
  /** NaN where it only says that something begins. */
  number: number;
  /** An answer in front: "【B】1." */
  before: string;
  /** What stands behind it. */
  text: string;
};
/** "（ B ）1.", "单选1/6" */
const FRONT = new RegExp(`^(?:[(（【[]\\s*(${JOINED}|${SIGNED})?\\s*[)）】\\]]\\s*(?=[(（]?\\d))?`);
const COUNTED =
  /^(第|[A-Za-z]{1,8}\s?|\p{Script=Han}{0,3})([(（【[]?)\s*(?:典?例题?|第|题目?|变式|练习?)?\s*(\d{1,3}(?![\d%℃]|[:：]\d)|[①-⑳]|[一二三四五六七八九十]{1,3})(\s*\/\s*\d{1,3})?(?:\s*·[^】]{2,8}(?=】))?(\s*[)）】\]]|(?<=第.*)\s*[题问张]|[题问])?\s*([.．、:：]|\/(?=\s))?\s*/u;
/** "例1", "【变式2】", "Q3" */
const IS_NAMED = /^(?:Q|例题?|题|[问問]|变式|练习)\s*$/;
const UNCOUNTED = /^(?:今日|每日)?((?:问题?|Q|题[干目])\s*[:：]|[●★☆◆■▲])\s*/i;

export function markOf(line: string): Mark | undefined {
  const [front = '', before = ''] = FRONT.exec(line) ?? [];
  const rest = line.slice(front.length);
  const [sign = '', word = '', open = '', numeral = '', of = '', close = '', stop = ''] =
    COUNTED.exec(rest) ?? [];
  const [begin = '', name = ''] = sign ? [] : (UNCOUNTED.exec(rest) ?? []);
  const text = rest.slice(sign.length + begin.length);
  if (begin) return { shape: name, number: Number.NaN, before, text };
  // "16 周岁" counts nothing, and neither does "表 3".
  const isWord = /\d/.test(numeral) && !/\s$/.test(sign) && /^(?![[【(（]|[A-O√×]+$)./.test(text);
  const isNothing = isWord || (word && !IS_NAMED.test(word)) || /[一-十]/.test(numeral);
  if (!sign || (isNothing && !close && !stop && !of)) return;
  const script = /\d/.test(numeral) ? '1' : /[①-⑳]/.test(numeral) ? '①' : '一';
  const shape = [word.trim(), open && '(', script, of && '/', close ? ')' : stop && '.'].join('');
  return { shape, number: numberIn(numeral), before, text };
}

/** What stands behind a label: the answer, its reasons, or what somebody chose, which may be wrong. */
export type Field = 'answer' | 'explanation' | 'chosen';
const ANSWERS = String.raw`\p{Script=Han}{0,4}答案|答え|正[解答]|正确选项|[正应]选|(?:答题)?要点|参考(?:译文|范文|表述|示例|回答)?|答|(?:Correct\s+|Your\s+|My\s+)?Answers?|Ans|Keys?|Corrigé|Lösung(?:en)?|A\d{1,3}(?=\s*[:：])`;
const EXPLAINS =
  '(?:答案|试题|本题|名师|参考)?(?:解析|详解|分析|解释|点拨|点评|思路|技巧|考点|知识点|提示)|解答?|Explanation|Analysis';
const CHOOSES = '(?:我|你|您|考生|学生|本人)的?(?:选择?|作答|答题|回答|选项)|[错误]选';
const NAMES = `(?:${CHOOSES}|${EXPLAINS}|${ANSWERS})(?:要点|提示|示例|[及与和、]?(?:解析|详解)|[是为选了])*`;
const LABEL = new RegExp(
  [
    // "【答案】" may stand anywhere, "参考答案：" behind something else, and "答案" only in front or before a sign.
    String.raw`[【[『「]\s*${NAMES}\s*[】\]』」]\s*[:：]?`,
    String.raw`(?<=^|[\s。；;？?(（]|\d\.)[√\p{So}]?\s*${NAMES}\s*(?:[:：]|(?=[(（【[“]?\s*${SIGNED})|$)`,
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

/** An answer in signs alone: "B", "A、C", "√". */
export const SIGN = /^[^\p{L}\d√×]*(?:[A-O](?:[\s、,，]*[A-O])*|[√×对错])[^\p{L}\d]*$/u;
/** "BAD" or "A、C、E" below several questions answers each of them; "ABD" may be the answer to the last. */
export function eachOf(words: string, count: number) {
  const signs = words.match(/[A-O√×对错]/g) ?? [];
  const areMixed = signs.some((sign, at) => sign <= (signs[at - 1] ?? ''));
  const areAll = /^[A-O√×对错\s,，、;；]+$/.test(words) && signs.length === count;
  const all = areMixed && areAll ? signs : words.split(/[\s,，、;；]+/);
  return all.length === count && all.every((one) => SIGN.test(one)) ? all : [];
}

/** "makes them more __26__ .", "Short breaks  28  the brain" */
export const NUMBERED_GAP =
  /(?:(?<=[\p{L},;.!?'’”"，。；、])[^\S\n]*(?:_+|[(（【[]|[^\S\n])|^_+)\s*(\d{1,3})(?:\s*_+|\s*[)）】\]]|[.．]\s*_{2,}|\s)(?!\s*\d)/gmu;

/** The numbers of the gaps in a text that questions are about; none where these are too few to be sure. */
export function gapsIn(text: string, least = 3) {
  const gaps = Array.from(text.matchAll(NUMBERED_GAP), ([, numeral]) => Number(numeral));
  return gaps.length < least ? [] : gaps;
}

/** What "（1）…（2）…" tells one by one. */
export function pointsIn(text: string) {
  const marks: RegExpExecArray[] = [];
  for (const one of text.matchAll(/(?<![A-Za-z])[(（](\d)[)）]/g))
    if (Number(one[1]) === marks.length + 1) marks.push(one);
  return marks.map(({ 0: sign, index }, place) =>
    text.slice(index + sign.length, marks[place + 1]?.index).trim(),
  );
}

/** "一、单选题", "A1型题", "抢答题（答对加10分）" */
const SMALL = new RegExp(
  [
    '^[一二三四五六七八九十]{1,3}\\s*[、.．:：]',
    // None of these is an option.
    '^[A-H]\\s*[、.．]\\s*\\S',
    '^[【[(（]?[A-DX]\\d?(?:/[A-D]\\d?)?\\s*型题',
    `^[【[(（]?(?:[(（]?[一二三四五六七八九十]+[)）]\\s*)?${KIND}题?(?:[】\\])）(（:：]|$)`,
    '^\\p{Script=Han}{1,8}题\\s*(?:[(（].*)?$',
  ].join('|'),
  'u',
);
/** "第一章", "Part II" */
export const LARGE =
  /^(?:第\s*[一二三四五六七八九十\d]{1,3}\s*(?:大题|部分|[章节卷篇]|单元)|(?:P(?:art|ART)|Teil|S(?:ection|ECTION)|U(?:nit|NIT))\s+(?:[\dA-Z]+|One|Two|Three|Four|Five)\b)/u;
/** "案例一" and "背景资料" below "三、案例分析题" */
const CASE =
  /^背景(?:资料|材料)$|^(?:案例|材料|资料|情[境景])\s*[（(]?(?:[一二三四五六七八九十]{1,2}|\d{1,2})[)）]?\s*(?:[:：]|$)/;
export const HEADING = new RegExp(`${SMALL.source}|${LARGE.source}|${CASE.source}`, 'u');
const NOTICE =
  /^(?:\S{0,6}注意事项|[答考]\S{1,3}须知|答题要求|填写说明|(?:听力|录音)(?:材料|原文|文字))[^:：]{0,8}[:：]?$/;
/** A small heading leaves the large one above it. */
export function titlesBelow(titles: string[], heading: string) {
  const lower = CASE.test(heading) ? [CASE] : SMALL.test(heading) ? [SMALL, CASE] : undefined;
  const over = titles.filter((title) => !lower?.some((like) => like.test(title)) && !NOTICE.test(title));
  return [...(lower ? over : []), heading];
}

/** A sign that stands for a picture while a paper is read. */
export const FIGURE = '[\\u{10f000}-\\u{10f80f}]';
