import { grouped } from '@/lib/grouped';
import { ASKS } from '../study/asks';
import { ASPECT } from '../study/definitions';
import type { Line } from '../study/lines';
import { type Pair, pairsIn } from '../study/pairs';
import { withoutAsides } from '../study/told';
import { isForeign, wordsOf } from '../study/words';

/** A pair as it can be asked for: the "影响" of "鸦片战争", or "口温" below "正常值". */
type Parts = {
  below: string;
  thing: string;
  aspect: string;
  /** What stands between both sides in the text, where they make a sentence: "是指". */
  link?: string;
};
/** With what the text says of other things in the same respect, or near it, and all that it says of this one. */
export type Asked = Pair & Parts & { beside: Asked[]; all: Asked[]; same: Asked[] };
/** What is asked for: the thing, or what is said of it. */
export type Side = 'thing' | 'back';

export const isQuestion = ({ front }: Pair) => ASKS.test(front);
const OF = /^(.+)[的：]([^的：]+)$/;

/** Who dictates fills the pauses, and asks along: "嗯，肝损害", "踝部水肿，对吧". */
const FILLED = /^那个|([，, ]?)(?<!打)[嗯呃诶噢]+(?!逆)[，, ]?|[，, ](?:那个|[对是好]吧[？?]?)$/g;
const written = (said: string) => said.replace(FILLED, '$1').replace(/^[，, ]+|[，, ]+$/g, '');

/** What a text tells, to be asked for. */
export const askedIn = (pages: string[]) =>
  askedOf(
    pairsIn(pages)
      .map(({ text, name, front, back, ...pair }) => ({
        ...pair,
        text: written(text),
        name: written(name),
        front: written(front),
        back: written(back),
      }))
      .filter(({ front, back }) => front && back),
  );

/** What is said of several things is an aspect of them, where several such are said of one. */
function askedOf(pairs: Pair[]): Asked[] {
  const halves = pairs.map((pair) => (isQuestion(pair) ? undefined : OF.exec(pair.front)) ?? []);
  const things = grouped(halves, ([, thing]) => thing);
  const aspects = grouped(halves, ([, , aspect]) => aspect);
  const fronts = new Set(pairs.map(({ front }) => front));
  const isMany = (ones?: unknown[]) => (ones?.length ?? 0) > 1;
  const all = pairs.map((pair, place): Asked => {
    const { isAspect, isStated, isDefinition } = pair;
    const link = linkOf(pair);
    const [, thing = '', aspect = ''] = halves[place] ?? [];
    const isInTable = (fronts.has(thing) || isMany(things.get(thing))) && isMany(aspects.get(aspect));
    const isOf = isStated && !isDefinition && pair.front.endsWith(`的${aspect}`);
    const isTold = isAspect || isOf || ASPECT.test(aspect);
    if (!/最/.test(thing) && (isInTable || (isTold && isThing(thing))))
      return { ...pair, below: '', thing, aspect, link, beside: [], all: [], same: [] };
    return { ...pair, ...headed(pair), aspect: '', link, beside: [], all: [], same: [] };
  });
  for (const beside of grouped(all, ({ aspect, line }) => aspect || listOver(line)).values())
    for (const one of beside) Object.assign(one, { beside, all });
  for (const same of grouped(all, ({ thing }) => thing).values())
    for (const one of same) Object.assign(one, { same });
  return all;
}

/** "口温" below "正常值" */
function headed(pair: Pair) {
  const [, below = '', thing = pair.front] = (!isQuestion(pair) && /^(.+)：(.+)$/.exec(pair.front)) || [];
  return { below: withoutAsides(below).replace(/【[^】]*】|[^\p{L}\d）》”"]+$/gu, ''), thing };
}

/** "鸦片战争", but neither "区分量变和质变" nor "第一个党" */
function isThing(words: string) {
  const tags = wordsOf(words).map(({ tag }) => tag[0] ?? '');
  return !!words && !tags.includes('p') && !/^(?:v.|m)/.test(tags.join(''));
}

const listOver = ({ above }: Line) => (above?.above && !above.above.isTitle ? above.above : above);

function linkOf({ text, name, back, isStated }: Pair) {
  const [before = '', ...after] = text.split(back);
  const from = before.lastIndexOf(name);
  const link = before.slice(from + name.length);
  const isSentence = link ? /^(?:\p{Script=Han}{1,4}|，)$/u.test(link) : isStated;
  // "短声约1秒" is a sentence, and "有效期5年" hardly.
  const isBare = link === '' && /^[\d≥≤<>＜＞A-Z]/.test(back);
  return after.length && from >= 0 && isSentence && !isBare ? link : undefined;
}

/** "高血压危象首选硝普钠", and not "要约是指…" */
export const isVerbal = ({ link }: Asked) => link !== undefined && !/[是为指]$/.test(link);
/** "…变形了" could be said of anything, and "特点" is no more than a label. */
export const tellsWhich = (asked: Asked) =>
  (!isVerbal(asked) || asked.back.length > 5) && !(asked.isAspect && asked.thing === asked.name);

const topicOf = ({ below }: { below: string }) => below && `【${below}】`;
const nameOf = ({ thing, aspect }: Asked) => (aspect ? `${thing}的${aspect}` : thing);

/** A pair as a sentence, one side of which may be another, or a gap. */
export const sentenceOf = (asked: Asked, { thing = asked.thing, back = asked.back } = {}) =>
  `${topicOf(asked)}${nameOf({ ...asked, thing })}${asked.link ?? (/[?？]$/.test(thing) ? '' : '：')}${back.replace(/\n/g, '；')}`;

/** "1840", "1911年10月10日" */
const DATE = /^(?:公元)?前?(?:\d{2,4}年(?:\d+月(?:\d+日)?)?$|(?:1\d|20)\d\d(?:$|[.—–-]\d))|年代$/;
const CHOICE = '（　　）';
/** So long is a value, and what says more is a description. */
const LONGEST_VALUE = 12;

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
    if (DATE.test(thing)) return `${topic}下列哪一项发生在${thing}？`;
    if (aspect || /最/.test(name)) return `${topic}${name}是${CHOICE}。`;
    return `${topic}${isValue ? `与${quoted(name)}对应` : `关于${quoted(name)}，下列说法正确`}的是${CHOICE}。`;
  }
  if (isWord) return `下列哪一项的意思是${said}？`;
  if (DATE.test(thing)) return `${topic}${said}发生在${CHOICE}。`;
  if (aspect && (link ?? '是') === '是') return `${topic}下列哪一项的${aspect}是${said}？`;
  if (/最.+的/.test(name) && isValue) return `${topic}${back}是${CHOICE}。`;
  if (link !== undefined) return `${sentenceOf(asked, { thing: CHOICE })}。`;
  return `${topic}${isValue ? `与${said}对应的是${CHOICE}。` : `下列哪一项符合${said}？`}`;
}

/** "陈凯歌、张艺谋" */
export const LIST =
  /^(?![能可会应不被须表])[^，,。；：、—（()）\s是]{1,14}(?:[、\n][^，,。；：、—（()）\s是]{1,14})+$/;
/** "5年", "不低于180mm" */
const QUANTITY = /^\D{0,4}\d+(?:[.~～-]\d+)?\D{0,4}$/;

/** A pair as one would ask for it in words. */
export function openQuestion(asked: Asked) {
  const { front, back, thing, aspect, link, isDefinition } = asked;
  const [topic, name] = [topicOf(asked), nameOf(asked)];
  if (isQuestion(asked)) return /^[简试论]述|[?？。]$/.test(front) ? front : `${front}？`;
  if (DATE.test(thing)) return `${name}发生了什么？`;
  if (isDefinition) return isForeign(thing) ? `“${thing}”是什么意思？` : `什么是${thing}？`;
  if (/^[a-z]{2}[^,.\p{Script=Han}]*$/iu.test(back) && /^\p{Script=Han}+$/u.test(thing))
    return `“${thing}”用英语怎么说？`;
  // "醉酒驾驶机动车的，…", "肺动脉里流的是…"
  if (link === '，' || (link !== undefined && name.endsWith('的')))
    return `${topic}把这句话说完整：${name}${link}……`;
  if (LIST.test(back)) return `${topic}${name}有哪些？`;
  if (aspect || /最/.test(name)) return `${topic}${name}是什么？`;
  if (QUANTITY.test(back)) return `${topic}${name}是多少？`;
  const isLong = back.length > LONGEST_VALUE || /[，、；]/.test(back);
  return `${topic}${isLong ? `简述${quoted(name)}的要点。` : `${quoted(name)}对应的是什么？`}`;
}
