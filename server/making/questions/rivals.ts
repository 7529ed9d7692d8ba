import { shuffled } from '@/lib/shuffled';
import { meanAlike } from '../answers/same-words';
import { couplesIn, isForeign } from '../study/words';
import { type Asked, isQuestion, isVerbal, type Side, tellsWhich } from './wording';

/** Two to choose from are a guess. */
const LEAST = 3;
const NUMBER = /(?<![A-Za-z\d.])\d+(?:\.\d+)?(?![.\d])(?:\s?(?:[%℃]|\p{L}{1,2}))?/gu;
/** Longer values say more than their number. */
const LONGEST_VALUE = 14;
/** What stands furthest off in a long list is least alike. */
const NEAR = 30;

/** What somebody could take for one side of a pair, and is surely wrong there; none where there is too little of it. */
export function rivalsOf(asked: Asked, side: Side): string[] {
  if (isQuestion(asked) || (side === 'thing' && !tellsWhich(asked))) return [];
  const rivals = new Set(othersIn(asked.beside, asked, side));
  if (rivals.size < LEAST) for (const text of othersIn(asked.all, asked, side)) rivals.add(text);
  if (rivals.size < LEAST && side === 'back') for (const text of valuesLike(asked.back)) rivals.add(text);
  return rivals.size < LEAST ? [] : [...rivals].slice(0, LEAST);
}

/** What is said in sentences below no heading speaks now of this and now of that. */
const isOfList = ({ aspect, link, line: { above } }: Asked) =>
  !!aspect || link === undefined || (!!above && !above.isTitle);

/** "《史记》" is a book as "《西厢记》" is, and what is told of "实践" speaks of "认识" as others do. */
function isOfSubject(one: Asked, other: Asked) {
  const words = `${other.thing} ${other.back}`;
  return (
    one.thing.at(-1) === other.thing.at(-1) ||
    couplesIn(`${one.thing} ${one.back}`).some((two) => /^\p{Script=Han}+$/u.test(two) && words.includes(two))
  );
}

function othersIn(list: Asked[], asked: Asked, side: Side) {
  const stem = side === 'back' ? `${asked.thing}${asked.aspect}` : asked.back;
  const place = list.indexOf(asked);
  const areBeside = list === asked.beside && (side === 'thing' || isOfList(asked));
  // Whatever else is said of a thing may be what is asked for.
  const mayAlsoBe = (other: Asked) =>
    side === 'thing'
      ? other.same.some((one) => mayBeRight(asked, one))
      : asked.same.some((one) => mayBeRight(one, other));
  return shuffled(list.slice(Math.max(0, place - NEAR), place + NEAR))
    .filter((other) => other !== asked && !isQuestion(other) && isMost(other) === isMost(asked))
    .filter((other) => side === 'thing' || isSaidAlike(other, asked))
    .filter((other) => areAlike(other[side], asked[side]) && !tellsLess(other[side], asked[side], stem))
    .filter((other) => !mayAlsoBe(other) && (areBeside || isOfSubject(asked, other)))
    .sort((one, other) => likeness(other, asked) - likeness(one, asked))
    .map((other) => other[side]);
}

/** "最长的河流" */
const isMost = ({ thing }: Asked) => thing.includes('最');
const isSaidAlike = (one: Asked, other: Asked) =>
  one.aspect === other.aspect && isVerbal(one) === isVerbal(other);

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

const alike = (one: string, other: string) =>
  Number(one[0] === other[0]) +
  Number(one.slice(0, 3) === other.slice(0, 3)) +
  2 * Number(one.at(-1) === other.at(-1)) -
  (2 * Math.abs(one.length - other.length)) / Math.max(one.length, other.length);
/** "尼罗河" is more like "亚马孙河" than "青海湖" is, and "n. 影响" more like "n. 文具" than "v. 评估". */
const likeness = (one: Asked, other: Asked) =>
  alike(one.thing, other.thing) +
  alike(one.back, other.back) +
  2 * Number(one.line.above === other.line.above) +
  Number(one.link === other.link);

const includeEachOther = (one: string, other: string) => one.includes(other) || other.includes(one);
/** "由全国人民代表大会产生" is nearly "由全国人民代表大会选举". */
const beginAlike = (one: string, other: string) =>
  one.length > 5 && !/\d/.test(one) && other.startsWith(one.slice(0, Math.ceil((2 * one.length) / 3)));
const itemsOf = (said: string) => said.split(/[、；;，,。\n]+/).filter(Boolean);
/** What is "位于右心房与右心室之间" is also "位于心房和心室之间": the same with fewer words. */
function saysLess(one: string, other: string) {
  const isAlike =
    /^\p{Script=Han}{4,}$/u.test(one) && other.startsWith(one.slice(0, 2)) && other.endsWith(one.slice(-2));
  let at = 0;
  const comes = (sign: string) => {
    at = other.indexOf(sign, at) + 1;
    return at > 0;
  };
  return isAlike && [...one.replace(/[和与及或的]/g, '')].every(comes);
}
/** Whether all that is said of one thing is so of another, too. */
export const holdsFor = (one: Asked, other: Asked) =>
  itemsOf(one.back).every((item) =>
    itemsOf(other.back).some((told) => told === item || saysLess(told, item)),
  );
const speaksOf = ({ below, back }: Asked, { thing }: Asked) =>
  thing.length > 1 && (below.includes(thing) || back.includes(thing));
/** "预付年金" is a "年金", too, and of "唐诗、宋词" and "宋词、元曲" either could be right. */
const mayBeRight = (one: Asked, other: Asked) =>
  includeEachOther(one.thing, other.thing) ||
  speaksOf(one, other) ||
  speaksOf(other, one) ||
  itemsOf(one.back).some((item) =>
    itemsOf(other.back).some(
      (told) =>
        includeEachOther(told, item) ||
        [saysLess, beginAlike].some((like) => like(item, told) || like(told, item)),
    ),
  ) ||
  // Beside "vital" both "关键的" and "重要的" would be right.
  (isForeign(one.thing) && meanAlike(one.back, other.back));

/** "5m及以上", "不少于3个"; "3%以内", "最长24个月" */
const [FROM, TO] = [
  /以上|至少|最[少低短小早]|不[少低小短早]于|(?<!不)(?:超过|满|[大高多长晚]于)|[≥＞>]/,
  /以[下内]|之内|\d\D{0,3}内|至多|最[多高长大晚迟]|不(?:超过|满|[大高多长晚]于)|(?<!不)[小低少短早]于|[≤＜<]/,
];
/** From where to where a value holds. */
function reachOf(value: string) {
  const numbers = (value.match(/\d+(?:\.\d+)?/g) ?? []).map(Number);
  const [isFrom, isTo] = [FROM.test(value), TO.test(value)];
  return {
    isLimit: numbers.length > 0 && isFrom !== isTo,
    least: isTo && !isFrom ? -Infinity : Math.min(...numbers),
    most: isFrom && !isTo ? Infinity : Math.max(...numbers),
  };
}
/** What holds from 5 m on holds from 6 m on, too: only one of them is asked for, but neither is a wrong statement. */
export function mayBothHold(one: string, other: string) {
  const [own, another] = [reachOf(one), reachOf(other)];
  const areApart = own.most <= another.least || another.most <= own.least;
  return (own.isLimit || another.isLimit) && !areApart;
}

/** Other numbers with the same words around them: "不少于3个". */
function valuesLike(value: string) {
  const [number, ...more] = value.match(NUMBER) ?? [];
  if (!number || more.length || value.length > LONGEST_VALUE) return [];
  return numbersLike(number).map((other) => value.replace(number, other));
}

/** "两位数以上的通货膨胀" can only be a "通货膨胀", and the longest river a "河", unless all others are, too. */
function tellsLess(rival: string, right: string, stem: string) {
  const last = right.at(-1) ?? '';
  return (
    couplesIn(right).some((two) => stem.includes(two) && !rival.includes(two)) ||
    (stem.slice(-2).includes(last) && !rival.endsWith(last))
  );
}

/** What may follow a number of this unit; a month has no day 40. */
const HIGHEST: Record<string, number> = { '%': 100, 小时: 24, 周岁: 100, 岁: 100 };

/** Other numbers that could stand in the place of one, with its unit. */
function numbersLike(number: string) {
  const [, digits = '', unit = ''] = /^([\d.]+)(.*)$/.exec(number) ?? [];
  const value = Number(digits);
  const isDate = /^\s*年/.test(unit) && value > 100;
  const highest = isDate ? new Date().getFullYear() : (HIGHEST[unit.trim()] ?? Infinity);
  return [1, -1, 2, -2, 3]
    .map((steps) => value + steps * (isDate ? 3 : stepFor(value)))
    .filter((other) => other > 0 && other <= highest)
    .map((other) => `${Number(other.toFixed(2))}${unit}`);
}

/** 1, 2, 5, 10, 20, 50 and so on, about a fifth. */
function stepFor(value: number) {
  const power = 10 ** Math.floor(Math.log10(value / 5));
  const [step = 1] = [5, 2, 1].filter((one) => one * power <= value / 5);
  return Math.max(1, step * power);
}
