import { countsOf } from '@/lib/counts';
import { grouped } from '@/lib/grouped';
import { ASKS } from '../study/asks';
import { BESIDE } from '../study/columns';
import { isAspect } from '../study/definitions';
import type { Line } from '../study/lines';
import { type Pair, pairsIn } from '../study/pairs';
import { withoutAsides } from '../study/told';
import { isForeign, kindsIn } from '../study/words';
import { couldBeYear } from './values';

/** So long is a value, and what says more is a description. */
const LONGEST_VALUE = 12;

/** A pair as it can be asked for: the "影响" of "鸦片战争", or "口温" below "正常值". */
type Parts = {
  below: string;
  thing: string;
  aspect: string;
  /** What stands between both sides in the text, where they make a sentence: "是指". */
  link?: string;
};
/**
 * With `all` that the text says, what it says of this thing anywhere (`own`), and what it says of others in the same respect,
 * or near it. What is asked for ends with a sentence: the `whole` may go on with more.
 */
export type Asked = Pair & Parts & { whole: string; beside: Asked[]; all: Asked[]; own: Asked[] };
/** What is asked for: the thing, or what is said of it. */
export type Side = 'thing' | 'back';

export const isQuestion = ({ front }: Pair) => ASKS.test(front);
/** "同上" tells nothing by itself, and of a heading that asks the first sentence below it isn't all. */
const isTold = (pair: Pair) =>
  !/^(?:[同见][上下左前].{0,2}|略)?$/.test(pair.back) &&
  !(isQuestion(pair) && pair.line.isHeading) &&
  !BESIDE.test(pair.name);

/** What a text tells, to be asked for. */
export const askedIn = (pages: string[]) => askedOf(pairsIn(pages).filter(isTold));

type Half = Omit<Parts, 'link'>;
/** "三角形：正弦的周期" is parted where its thing is told of most: "《马关条约》" has "年份", and so it has "记住的一条", too. */
function halvesOf(pairs: Pair[]) {
  const halves = pairs.map((pair) => {
    const [, below = '', said = ''] = /^(?:(.+)：)?([^：]+)$/.exec(isQuestion(pair) ? '' : pair.front) ?? [];
    return Array.from(said.matchAll(/(?<=.)的(?=.)/g), ({ index }): Half => {
      return { below, thing: said.slice(0, index), aspect: said.slice(index + 1) };
    });
  });
  const often = countsOf(halves.flat().map(({ thing }) => thing));
  const timesOf = ({ thing }: Half) => often.get(thing) ?? 0;
  return halves.map((own) => {
    const [half] = own.reverse().sort((one, other) => timesOf(other) - timesOf(one));
    return half && { ...half, isRepeated: timesOf(half) > 1 };
  });
}

/** What is said of several things is an aspect of them, where several such are said of one. */
function askedOf(pairs: Pair[]): Asked[] {
  const halves = halvesOf(pairs);
  const all = pairs.map(({ back: whole, ...told }, place): Asked => {
    const pair = { ...told, whole, back: whole.replace(/(?<=.)。.*$/s, ''), beside: [], all: [], own: [] };
    const { below = '', thing = '', aspect = '', isRepeated } = halves[place] ?? {};
    const isTold = pair.isAspect || (pair.isStated && !pair.isDefinition) || isAspect(aspect);
    const isOf = thing && !/最/.test(thing) && ((isTold && isThing(thing)) || isRepeated);
    return {
      ...pair,
      ...(isOf ? { below: topicIn(below), thing, aspect } : { ...headed(pair), aspect: '' }),
      link: linkOf(pair),
    };
  });
  for (const beside of grouped(all, ({ aspect, line }) => aspect || listOver(line)).values())
    for (const one of beside) Object.assign(one, { beside, all });
  for (const own of grouped(all, ({ thing }) => thing).values())
    for (const one of own) Object.assign(one, { own });
  return all;
}

/** A heading without its remarks. */
const topicIn = (heading: string) => withoutAsides(heading).replace(/【[^】]*】|[^\p{L}\d）》”"]+$/gu, '');

/** "口温" below "正常值"; "r" says only below its heading what it is. */
function headed(pair: Pair) {
  const { front, line } = pair;
  const [heading = ''] = (/^[a-z]$/i.test(front) && /^.{1,12}$/.exec(line.above?.text ?? '')) || [];
  const [, below = heading, thing = front] = (!isQuestion(pair) && /^(.+)：(.+)$/.exec(front)) || [];
  return { below: topicIn(below), thing };
}

/** "鸦片战争", but neither "区分量变和质变" nor "第一个党" */
const isThing = (words: string) => !/^[<>＜＞≤≥]/.test(words) && !/^(?:v.|m)|p/.test(kindsIn(words));

const listOver = ({ above }: Line) => (above?.above && !above.above.isTitle ? above.above : above);

function linkOf({ text, name, back, isStated }: Pair) {
  const [before = '', ...after] = text.split(back);
  const from = before.lastIndexOf(name);
  const link = before.slice(from + name.length);
  const isSentence = link ? /^(?:\p{Script=Han}{1,4}|，)$/u.test(link) : isStated;
  // "短声约1秒" is a sentence, and neither "有效期5年" nor "antibody抗体".
  const isBare = link === '' && (/^[\d≥≤<>＜＞A-Z]/.test(back) || /^[a-z\s-]+$/.test(name));
  return after.length && from >= 0 && isSentence && !isBare ? link : undefined;
}

/** "高血压危象首选硝普钠", and not "要约是指…" */
export const isVerbal = ({ link }: Asked) => link !== undefined && !/[是为指]$/.test(link);
const topicOf = ({ below }: { below: string }) => below && `【${below}】`;
const nameOf = ({ thing, aspect }: Asked) => (aspect ? `${thing}的${aspect}` : thing);

/** A pair as a sentence, one side of which may be another, or a gap. */
export const sentenceOf = (asked: Asked, { thing = asked.thing, back = asked.back } = {}) =>
  `${topicOf(asked)}${nameOf({ ...asked, thing })}${asked.link ?? (/[?？]$/.test(thing) ? '' : '：')}${back.replace(/\n/g, '；')}`;

const CHOICE = '（　　）';

const quoted = (text: string) => (/^["“《][^"”》]+["”》]$/.test(text) ? text : `“${text}”`);

/** What a choice asks, whose options are things or what is said of them. */
export function stemOf(asked: Asked, side: Side) {
  const { back, thing, aspect, link, isDefinition } = asked;
  const [topic, name] = [topicOf(asked), nameOf(asked)];
  const said = quoted(back.replace(/\n/g, '；'));
  const isValue = back.length <= LONGEST_VALUE;
  const isWord = isForeign(thing) && isDefinition;
  if (side === 'back') {
    if (isWord) return `“${thing}”的意思是${CHOICE}。`;
    if (link !== undefined) return `${sentenceOf(asked, { back: CHOICE })}。`;
    if (aspect) return `${topic}${name}是${CHOICE}。`;
    return `${topic}${isValue ? `与${quoted(name)}对应` : `关于${quoted(name)}，下列说法正确`}的是${CHOICE}。`;
  }
  if (isWord) return `下列哪一项的意思是${said}？`;
  if (aspect && (link ?? '是') === '是') return `${topic}下列哪一项的${aspect}是${said}？`;
  if (link !== undefined) return `${sentenceOf(asked, { thing: CHOICE })}。`;
  return `${topic}${isValue ? `与${said}对应的是${CHOICE}。` : `下列哪一项符合${said}？`}`;
}

/** "5年", "不低于180mm" */
const QUANTITY = /^(?:[不约最人一][^\d=]{1,4}|[≥≤<>＜＞]\s?)?\d+(?:[.~～-]\d+)?[^\d=+]{0,4}$/;

/** A pair as one would ask for it in words. */
export function openQuestion(asked: Asked) {
  const { front, back, thing, aspect, link, isDefinition } = asked;
  const [topic, name] = [topicOf(asked), nameOf(asked)];
  if (isQuestion(asked)) return /^[简试论]述|[?？。]$/.test(front) ? front : `${front}？`;
  if (isDefinition) return isForeign(thing) ? `“${thing}”是什么意思？` : `什么是${name}？`;
  const isLong = !isForeign(back) && (back.length > LONGEST_VALUE ? /[，；、\n]/ : /[，；]/).test(back);
  // "醉酒驾驶机动车的，…", "肺动脉里流的是…", "脊柱损伤的病人不能…"
  if (/(?:[的是为有起]|包括)$/.test(name) || link === '，' || (isVerbal(asked) && (aspect || !isLong)))
    return `${topic}把这句话说完整：${name}${link ?? ''}……`;
  if (aspect)
    return `${topic}${name}${/[、\n]/.test(back) ? '有哪些' : /人物|者$/.test(aspect) ? '是谁' : '是什么'}？`;
  if (QUANTITY.test(back) && !couldBeYear(back) && !/^\d/.test(thing)) return `${topic}${name}是多少？`;
  return `${topic}${isLong ? `简述${quoted(name)}的要点。` : `${quoted(name)}对应的是什么？`}`;
}
