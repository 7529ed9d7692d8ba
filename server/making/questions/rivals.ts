import { shuffled } from '@/lib/shuffled';
import { sum } from '@/lib/sum';
import { meanAlike } from '../answers/same-words';
import { withoutAsides } from '../study/told';
import { couplesIn, isForeign } from '../study/words';
import { formOf, likelyBeside } from './beside';
import { AMOUNT, valuesInRule, valuesLike } from './values';
import { type Asked, isQuestion, isVerbal, type Side } from './wording';

/** Two to choose from are a guess. */
const CHOICES = 3;
/** What is less likely to stand beside the right answer gives it away; so much the three are together, one with the other. */
const UNLIKELY = 0.3;
export const LIKELY = 0.55;
/** What stands further off in a long list isn't looked at. */
const NEAR = 15;

/** The nearest first. */
function othersNear(asked: Asked) {
  const place = asked.all.indexOf(asked);
  return Array.from({ length: NEAR }, (_, off) => [asked.all[place - off - 1], asked.all[place + off + 1]])
    .flat()
    .flatMap((other) => other ?? []);
}

/** "应当负刑事责任" may hold for more than it is said of; what is so of one thing alone is said in other words. */
function isOwn(asked: Asked) {
  const near = othersNear(asked).map(({ thing, whole }) => `${thing} ${whole}`);
  const words = couplesIn(asked.back);
  const own = words.filter((two) => !near.some((other) => other.includes(two)));
  return !isVerbal(asked) || 4 * own.length > words.length;
}

const isSaid = (asked: Asked) => !asked.isDefinition && (isVerbal(asked) || !!asked.isStated);
const MAY_OR_MUST = /应当|必须|不得|可以|有权/;
/** One in so many sentences makes a text one of rules. */
const RULES_AMONG = 4;
/** "委托代理人按照委托行使代理权", among what others may or must do: whether that holds for them, too, no text tells. */
function isRule(asked: Asked) {
  if (!isSaid(asked)) return false;
  const near = othersNear(asked).filter(isSaid);
  const rules = near.filter(({ text }) => MAY_OR_MUST.test(text));
  return asked.link === '，' || MAY_OR_MUST.test(asked.text) || RULES_AMONG * rules.length > near.length;
}

/** "皮肤" below "流脑" is no more than a label, where others there are told of other things, too, or surely of the "流脑". */
const isLabel = ({ below, link }: Asked, others: Asked[]) =>
  !!below &&
  link === undefined &&
  others.some((other) =>
    other.below === below
      ? other.same.filter((one) => one.link === undefined).length > 1
      : other.aspect && other.thing === below,
  );

/** Whether somebody can tell from one side which thing it is. */
export function tellsWhich(asked: Asked) {
  const { aspect, back, isAspect, thing, name } = asked;
  const others = othersNear(asked);
  const isShared = others.some((other) => other.aspect === aspect && other.back === back);
  return (
    isOwn(asked) && !isRule(asked) && !isShared && !isLabel(asked, others) && !(isAspect && thing === name)
  );
}

/** So many as somebody could take for one side of a pair, and surely wrong there; none where there are fewer. */
export function rivalsOf(asked: Asked, side: Side, count = CHOICES, isFit = (_: string) => true): string[] {
  if (isQuestion(asked) || (side === 'thing' && !tellsWhich(asked))) return [];
  const right = asked[side];
  const values =
    side === 'back' ? shuffled((isRule(asked) ? valuesInRule : valuesLike)(right)).filter(isFit) : [];
  const others = (isRule(asked) ? [] : othersNear(asked))
    .filter((other) => isFit(other[side]) && isSaidAlike(other, asked) && mayStandFor(other, asked, side))
    .map((other) => {
      const isSameForm = /\d/.test(right) && formOf(other[side]) === formOf(right);
      const least = values.length ? 1 : other.below === asked.below ? UNLIKELY : LIKELY;
      return { text: other[side], likely: isSameForm ? 1 : likelyFor(other, asked, side), least };
    })
    .filter(({ likely, least }) => likely >= least)
    .sort((one, other) => other.likely - one.likely);
  const rivals = [...new Set([...others.map(({ text }) => text), ...values])].slice(0, count);
  const likely = values.length ? count : sum(others.slice(0, count).map(({ likely }) => likely));
  return rivals.length === count && likely > count * LIKELY ? rivals : [];
}

/** Things are of one kind where what is told of them is, too: "急性牙髓炎" and "乳牙总数" aren't. */
const likelyFor = (other: Asked, asked: Asked, side: Side) =>
  (2 * likelyBeside(asked[side], other[side]) +
    (side === 'thing' ? likelyBeside(asked.back, other.back) : likelyBeside(asked.thing, other.thing))) /
    3 +
  // A column of a table tells of each row the same.
  Number(!!asked.aspect && other.aspect === asked.aspect) / 2;

const isSaidAlike = (one: Asked, other: Asked) =>
  !isQuestion(one) &&
  one.aspect === other.aspect &&
  !!one.isDefinition === !!other.isDefinition &&
  isVerbal(one) === isVerbal(other);

/** Sentences below no heading speak now of this and now of that. */
const isOfList = ({ aspect, link, line: { above } }: Asked) =>
  !!aspect || link === undefined || (!!above && !above.isTitle);

/** "《史记》" is a book as "《西厢记》" is, and what is told of "实践" speaks of "认识" as others do. */
function isOfSubject(one: Asked, other: Asked) {
  const words = `${other.thing} ${other.whole}`;
  return (
    one.thing.at(-1) === other.thing.at(-1) ||
    couplesIn(`${one.thing} ${one.whole}`).some(
      (two) => /^\p{Script=Han}+$/u.test(two) && words.includes(two),
    )
  );
}

/** Whether one is of the subject of what is asked, and surely wrong there. */
function mayStandFor(other: Asked, asked: Asked, side: Side) {
  const isThing = side === 'thing';
  const isMeasured = other.back.at(-1) === asked.back.at(-1) || !AMOUNT.test(asked.back);
  return (
    ((other.beside === asked.beside && isOfList(asked)) || isOfSubject(asked, other)) &&
    // Only a temperature is 36℃.
    (isThing ? isMeasured : isOwn(other)) &&
    !tellsLess(other[side], asked[side], isThing ? asked.back : `${asked.thing}${asked.aspect}`) &&
    // Whatever else is said of a thing may be what is asked for.
    !(isThing
      ? other.same.some((one) => mayBeRight(asked, one))
      : asked.same.some((one) => mayBeRight(one, other)))
  );
}

const includeEachOther = (one: string, other: string) => one.includes(other) || other.includes(one);
const clausesOf = (said: string) => said.split(/[、；;，,。\n]+/).filter(Boolean);
/** What is "位于右心房与右心室之间" is also "位于心房和心室之间": the same with fewer words. */
const saysLess = (one: string, other: string) =>
  /^\p{Script=Han}{4,}$/u.test(one) &&
  [...one.replace(/[和与及或的]/g, '')].reduce((at, sign) => (at < 0 ? at : other.indexOf(sign, at)), 0) >= 0;
/** Whether all that is said of one thing is so of another, too. */
export const holdsFor = (one: Asked, other: Asked) =>
  clausesOf(one.whole).every((item) =>
    clausesOf(other.whole).some((told) => told === item || saysLess(told, item)),
  );
const speaksOf = ({ below, whole }: Asked, { thing }: Asked) =>
  below.includes(thing) || whole.includes(thing);
/** "预付年金" is a "年金", too, and of "唐诗、宋词" and "宋词、元曲" either could be right. */
const mayBeRight = (one: Asked, other: Asked) =>
  includeEachOther(withoutAsides(one.thing) || one.thing, withoutAsides(other.thing) || other.thing) ||
  speaksOf(one, other) ||
  speaksOf(other, one) ||
  clausesOf(one.whole).some((item) => clausesOf(other.whole).some((told) => includeEachOther(told, item))) ||
  // Beside "vital" both "关键的" and "重要的" would be right.
  (isForeign(one.thing) && meanAlike(one.whole, other.whole));

/** "两位数以上的通货膨胀" can only be a "通货膨胀", and the longest river a "河", unless all others are, too. */
function tellsLess(rival: string, right: string, stem: string) {
  const last = right.at(-1) ?? '';
  return (
    couplesIn(right).some((two) => stem.includes(two) && !rival.includes(two)) ||
    (stem.slice(-2).includes(last) && !rival.endsWith(last))
  );
}
