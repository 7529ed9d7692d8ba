import { shuffled } from '@/lib/shuffled';
import { sum } from '@/lib/sum';
import { meanAlike } from '../answers/same-words';
import { withoutAsides } from '../study/told';
import { couplesIn, isForeign, wordsOf } from '../study/words';
import { formOf, likelyBeside } from './beside';
import { valuesLike } from './values';
import { type Asked, isQuestion, isVerbal, type Side } from './wording';

/** Two to choose from are a guess. */
const CHOICES = 3;
/** What is less likely to stand beside the right answer gives it away; so much the three are together, one with the other. */
const [UNLIKELY, LIKELY] = [0.3, 0.55];
/** What stands further off in a long list isn't looked at. */
const NEAR = 15;

/** "应当减速行驶": whether that holds for others, too, no text tells. */
const isRule = ({ text, link }: Asked) => link !== undefined && /应当|必须|不得|可以|有权|的，/.test(text);

/** "制度" below "宋" and below "明" is no thing, but what is told of each. */
const isShared = ({ own }: Asked) => own.some(({ below }) => below !== own[0]?.below);

/** Whether somebody can tell from one side which thing it is. */
export const tellsWhich = (asked: Asked) =>
  !isRule(asked) &&
  !(asked.isAspect && asked.thing === asked.name) &&
  !isShared(asked) &&
  !/^\d{1,2}$/.test(asked.thing) &&
  !asked.beside.some((other) => other !== asked && other.back === asked.back);

/** So many as somebody could take for one side of a pair, and surely wrong there; none where there are fewer. */
export function rivalsOf(asked: Asked, side: Side, count = CHOICES, isFit = (_: string) => true): string[] {
  if (isQuestion(asked) || (side === 'thing' && !tellsWhich(asked))) return [];
  const right = asked[side];
  const values = side === 'back' ? shuffled(valuesLike(right)).filter(isFit) : [];
  const place = asked.all.indexOf(asked);
  const near = isRule(asked) ? [] : asked.all.slice(Math.max(0, place - NEAR), place + NEAR);
  const others = near
    .filter(
      (other) =>
        isFit(other[side]) &&
        isSaidAlike(other, asked) &&
        !mayBeWithin(other, asked) &&
        !mayBeRight(other, asked, side),
    )
    .map((other) => ({ text: other[side], likely: likelyFor(other, asked, side) }))
    .filter(({ likely }) => likely >= (values.length ? 1 : UNLIKELY))
    .sort((one, other) => other.likely - one.likely);
  const rivals = [...new Set([...others.map(({ text }) => text), ...values])].slice(0, count);
  const likely = values.length ? count : sum(others.slice(0, count).map(({ likely }) => likely));
  return rivals.length === count && likely > count * LIKELY ? rivals : [];
}

/** Things are of one kind where what is told of them is, too: "急性牙髓炎" and "乳牙总数" aren't. */
function likelyFor(other: Asked, asked: Asked, side: Side) {
  if (/\d/.test(asked[side]) && formOf(other[side]) === formOf(asked[side])) return 1;
  const besides = side === 'thing' ? 'back' : 'thing';
  const own = 2 * likelyBeside(asked[side], other[side]) + likelyBeside(asked[besides], other[besides]);
  // A column of a table tells of each row the same.
  return own / 3 + Number(!!asked.aspect) / 2;
}

/** "《史记》" is a book as "《西厢记》" is, and what is told of "实践" speaks of "认识" as others do. */
const isOfSubject = (one: Asked, other: Asked) =>
  one.thing.at(-1) === other.thing.at(-1) ||
  couplesIn(`${one.thing} ${one.whole}`).some(
    (two) => /^\p{Script=Han}+$/u.test(two) && `${other.thing} ${other.whole}`.includes(two),
  );

/** "叶绿素" may be a "色素": what a sentence says of one could hold for the other, too. */
const mayBeKind = (one: Asked, other: Asked) =>
  isVerbal(one) &&
  one.thing.at(-1) === other.thing.at(-1) &&
  one.thing.length !== other.thing.length &&
  Math.min(one.thing.length, other.thing.length) === 2;

/** "审批 总设计→… 单位工程→…": what stands further on in its line may be told of it, too, unless both are named alike. */
const mayBeWithin = (other: Asked, { line, name, thing }: Asked) =>
  other.line === line && line.text.startsWith(name) && other.thing.at(-1) !== thing.at(-1);

/** "出生时体重为3kg" and "身长平均为50cm" are true of one newborn: only what is said by the same verb excludes the other. */
const verbIn = (one: Asked) =>
  isVerbal(one) ? wordsOf(`${one.link}${one.back}`)[0]?.word : one.isDefinition || one.link ? '是' : '';

const isSaidAlike = (one: Asked, other: Asked) =>
  one !== other &&
  one.beside === other.beside &&
  (one.below === other.below || isOfSubject(one, other)) &&
  !isQuestion(one) &&
  one.aspect === other.aspect &&
  verbIn(one) === verbIn(other) &&
  !mayBeKind(one, other);

const includeEachOther = (one: string, other: string) => one.includes(other) || other.includes(one);
const clausesOf = (said: string) =>
  said
    .split(
      /[、；;，,。\n→]+|(?<=\p{Script=Han})\s+(?=\p{Script=Han})|(?<=\p{Script=Han}{2})[和或](?=\p{Script=Han}{2})/u,
    )
    .flatMap((clause) => clause.trim() || []);
/** Whether all that is said of one thing is so of another, too. */
export const holdsFor = (one: Asked, other: Asked) =>
  clausesOf(one.whole).every((item) => clausesOf(other.whole).includes(item));

/** "失水数=氨基酸数-肽链数" is true whatever stands before it. */
const SAYS_ITSELF = /^\p{Script=Han}{2,}\s*[=＝≈]/u;

/** "预付年金" is a "年金", too, of "唐诗、宋词" and "宋词、元曲" either could be right, and so is "关键的" beside "重要的". */
function mayBeRight(other: Asked, asked: Asked, side: Side) {
  const [own, another] = [asked, other].map(({ thing }) => withoutAsides(thing) || thing);
  const isSaidOf = asked.whole.includes(other.thing) || other.whole.includes(asked.thing);
  // What the text says of the thing anywhere is true of it.
  const [thing, told] = side === 'thing' ? [other, asked] : [asked, other];
  const known = thing.own
    .filter(({ aspect }) => aspect === told.aspect)
    .flatMap(({ whole }) => clausesOf(whole));
  const areShared = clausesOf(told.whole).some((item) => known.some((one) => includeEachOther(one, item)));
  const isAlike = isForeign(asked.thing) && meanAlike(asked.whole, other.whole);
  return (
    includeEachOther(own ?? '', another ?? '') ||
    isSaidOf ||
    areShared ||
    (side === 'back' && SAYS_ITSELF.test(other.back)) ||
    isAlike ||
    isTold(other, asked, side)
  );
}

/** "两位数以上的通货膨胀" can only be a "通货膨胀", unless all others are, too. */
const isTold = (other: Asked, asked: Asked, side: Side) => {
  const stem = side === 'thing' ? asked.back : asked.thing;
  return couplesIn(asked[side]).some((two) => stem.includes(two) && !other[side].includes(two));
};
