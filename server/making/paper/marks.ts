import { KIND, SIGNED, withoutPoints } from './fields';

/** What counts something at the front of a line: "1.", "（2）", "第3题", "⑥", "业务（4）", "1-2", "问：". */
export type Mark = {
  /** Written alike, whatever it counts to. */
  shape: string;
  /** NaN where it only says that something begins. */
  number: number;
  /** An answer in front: "【B】1." */
  before: string;
  /** "【单选】", in front or behind. */
  kind: string;
  /** "3.1" */
  isWithin: boolean;
  /** What stands behind it. */
  text: string;
};

export const NUMERAL = '(?:\\d{1,3}|[①-⑳]|[一二三四五六七八九十]{1,3})';
const CHINESE = '零一二三四五六七八九';
export function numberIn(numeral: string) {
  if (/^\d/.test(numeral)) return Number(numeral);
  if (/^[①-⑳]/.test(numeral)) return numeral.charCodeAt(0) - 0x2460 + 1;
  const [tens = '', ones = ''] = numeral.includes('十') ? numeral.split('十') : ['零', numeral];
  return (tens ? CHINESE.indexOf(tens) : 1) * 10 + (ones ? CHINESE.indexOf(ones) : 0);
}

const OF_KIND = String.raw`(?:[【[(（]\s*(${KIND}题?(?:[,，、\s][^\])）】]{0,10})?)\s*[\])）】]|(${KIND}题|[单多]选|判断|填空)(?:\s*[:：]|\s+|$))\s*`;
/** "【单选】1.", "（ B ）1.", "（  ）1." */
const FRONT = new RegExp(`^(?:${OF_KIND})?(?:[(（【[]\\s*(${SIGNED})?\\s*[)）】\\]]\\s*(?=[(（]?\\d))?`, 'i');
const BEHIND = new RegExp(`^${OF_KIND}`);
const COUNTED = new RegExp(
  String.raw`^(第|[A-Za-z]{1,8}\s?|\p{Script=Han}{0,3})([(（【[]?)\s*(?:典?例题?|第|题|Q)?\s*(\d{1,2}[-－.．](?=\d{1,2}(?:\s|[.．、)）]|\p{Script=Han})))?(${NUMERAL})(\s*\/\s*\d{1,3})?(?![\d%℃]|[:：]\d)\s*(?:[·•.．]\s*(${KIND}题?)(?=\s*[)）】\]])\s*)?([)）】\]]|[题问])?\s*([.．、:：]?)\s*`,
  'u',
);
const UNCOUNTED = /^(?:(问题?|Q|题[干目])\s*[:：]|(-) (?:([√✓✔×✗✘])\s)?)\s*/i;

/** "难度：易　分值：4.0" alone */
const ABOUT = /^(?:\S{2,4}[:：]\s*\S{1,6}(?:\s+|$))+$/;

/** "[单选题] *" behind a question */
const ASIDE = new RegExp(`\\s*[【[(（]\\s*${KIND}题?\\s*[\\])）】]\\s*\\*?$`);

export function markOf(line: string): Mark | undefined {
  const [front = '', kind = '', ownKind = '', before = ''] = FRONT.exec(line) ?? [];
  const rest = line.slice(front.length);
  const [
    sign = '',
    word = '',
    open = '',
    chapter = '',
    numeral = '',
    of = '',
    within = '',
    close = '',
    stop = '',
  ] = COUNTED.exec(rest) ?? [];
  const [begin = '', name = '', point = '', judged = ''] = sign ? [] : (UNCOUNTED.exec(rest) ?? []);
  if (!sign && !begin) return;
  const text = withoutPoints(rest.slice(sign.length + begin.length));
  // "16 周岁" counts nothing, and "3:2" neither.
  const isBare = sign && !close && !stop && !of && !chapter;
  if (isBare && (open || (word && text) || /^[a-z%+=×~～–—-]/.test(text) || /[一-十]/.test(numeral))) return;
  const [behind = '', otherKind = '', lastKind = ''] = BEHIND.exec(text) ?? [];
  // "一、单选题" is a heading.
  if (/[一-十]/.test(numeral) && behind) return;
  const script = /\d/.test(numeral) ? '1' : /[①-⑳]/.test(numeral) ? '①' : '一';
  return {
    shape: sign
      ? [word.trim(), open && '(', chapter && '.', script, of && '/', close ? ')' : stop && '.'].join('')
      : name || point,
    number: sign ? numberIn(numeral) : Number.NaN,
    isWithin: chapter !== '',
    before: before || judged,
    kind: kind || ownKind || within || otherKind || lastKind || (ASIDE.exec(text)?.[0] ?? ''),
    text: text.slice(behind.length).replace(ABOUT, '').replace(ASIDE, ''),
  };
}
