import { shuffled } from '@/lib/shuffled';
import { numbersLike } from './study/numbers';
import { meanAlike } from './study/same-meaning';
import { type Asked, isQuestion, type Side } from './wording';

/** Two to choose from are a guess. */
const LEAST = 3;
const NUMBER = /(?<![A-Za-z\d.])\d+(?:\.\d+)?(?![.\d])(?:\s?(?:[%℃]|\p{L}{1,2}))?/gu;
/** Longer values say more than their number. */
const LONGEST_VALUE = 14;
/** What stands furthest off in a long list is least alike. */
const NEAR = 20;

/** What somebody could take for one side of a pair, and is surely wrong there; none where there is too little of it. */
export function rivalsOf(asked: Asked, side: Side): string[] {
  if (isQuestion(asked)) return [];
  const right = asked[side];
  const stem = side === 'back' ? `${asked.thing}${asked.aspect}` : asked.back;
  const place = asked.beside.indexOf(asked);
  const others = shuffled(asked.beside.slice(Math.max(0, place - NEAR), place + NEAR))
    .filter((other) => other !== asked && wayOf(other) === wayOf(asked) && !isQuestion(other))
    .filter((other) => areAlike(other[side], right) && !tellsLess(other[side], right, stem))
    .filter((other) => !mayBeRight(asked, other))
    .sort((one, other) => likeness(other, asked) - likeness(one, asked));
  const rivals = [...new Set(others.map((other) => other[side]))];
  const isFew = rivals.length < LEAST && side === 'back';
  const found = isFew ? [...new Set([...rivals, ...valuesLike(right)])] : rivals;
  return found.length < LEAST ? [] : found.slice(0, LEAST);
}

/** "是指…", "首选…", or a label with a value */
const wayOf = ({ link }: Asked) => link === undefined || /[是为指]$/.test(link);

/** What one sees at once of a text: only what looks alike is a choice. */
const LOOKS = [
  /^[a-z][^\p{Script=Han}]*$/iu,
  /^[^\p{L}①-⑳《“"]*\d/u,
  /^[《“"]/,
  /^[①-⑳]|^第一/,
  /[=→]/,
  /^[不可应由在有无没把被能会]/,
  /^/,
];
const lookOf = (text: string) => LOOKS.findIndex((look) => look.test(text));
const areAlike = (one: string, other: string) =>
  lookOf(one) === lookOf(other) &&
  Math.max(one.length, other.length) <= 2 * Math.min(one.length, other.length) + 6;

const lettersAlike = (one: string, other: string) => {
  const differs = [...one].findIndex((letter, place) => letter !== other[place]);
  return Math.min(differs < 0 ? one.length : differs, 3) + 2 * Number(one.at(-1) === other.at(-1));
};
const lengthsDiffer = (one: string, other: string) =>
  Math.abs(one.length - other.length) / Math.max(one.length, other.length);
/** "尼罗河" is more like "亚马孙河" than "青海湖" is, and "n. 影响" more like "n. 文具" than "v. 评估". */
const likeness = (one: Asked, other: Asked) =>
  [one.thing, one.back]
    .map((text, place) => [text, [other.thing, other.back][place] ?? ''] as const)
    .reduce(
      (sum, [text, like]) => sum + lettersAlike(text, like) - 2 * lengthsDiffer(text, like),
      one.line.above === other.line.above ? 2 : 0,
    );

const includeEachOther = (one: string, other: string) => one.includes(other) || other.includes(one);
const itemsOf = (said: string) => said.split(/[、；;，,。\n]+/).filter(Boolean);
/** "预付年金" is a "年金", too, and of "唐诗、宋词" and "宋词、元曲" either could be right. */
const mayBeRight = (one: Asked, other: Asked) =>
  includeEachOther(one.thing, other.thing) ||
  meanAlike(one.back, other.back) ||
  itemsOf(one.back).some((item) => itemsOf(other.back).some((told) => includeEachOther(told, item)));

/** Other numbers with the same words around them: "不少于3个". */
function valuesLike(value: string) {
  const [number, ...more] = value.match(NUMBER) ?? [];
  if (!number || more.length || value.length > LONGEST_VALUE) return [];
  return numbersLike(number).map((other) => value.replace(number, other));
}

/** "两位数以上的通货膨胀" can only be a "通货膨胀", and the longest river a "河", unless all others are, too. */
function tellsLess(rival: string, right: string, stem: string) {
  const couples = [...right].map((_, at) => right.slice(at, at + 2)).filter((two) => two[1]);
  const last = right.at(-1) ?? '';
  return (
    couples.some((two) => stem.includes(two) && !rival.includes(two)) ||
    (stem.slice(-2).includes(last) && !rival.endsWith(last))
  );
}
