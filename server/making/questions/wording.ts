import { grouped } from '@/lib/grouped';
import { ASKS } from '../study/asks';
import { isAspect } from '../study/definitions';
import type { Line } from '../study/lines';
import { type Pair, pairsIn } from '../study/pairs';
import { withoutAsides } from '../study/told';
import { isForeign, kindsIn, rarityOf } from '../study/words';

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
 * With what the text says of other things in the same respect, or near it, and all that it says of this one. What is asked
 * for ends with a sentence: the `whole` may go on with more.
 */
export type Asked = Pair & Parts & { whole: string; beside: Asked[]; all: Asked[]; same: Asked[] };
/** What is asked for: the thing, or what is said of it. */
export type Side = 'thing' | 'back';

export const isQuestion = ({ front }: Pair) => ASKS.test(front);
const OF = /^(.+)的([^的：]+)$/;

/** Who dictates fills the pauses, and asks along: "嗯，肝损害", "踝部水肿，对吧". */
const FILLED = /^那个|([，, ]?)(?<!打)[嗯呃诶噢]+(?!逆)[，, ]?|[，, ](?:那个|[对是好]吧[？?]?)$/g;
const written = (said: string) => said.replace(FILLED, '$1').replace(/^[，, ]+|[，, ]+$/g, '');

const LETTER = /^[a-z]$/i;
/** How rare words are at most that tell nothing alone, and those among which they do. */
const [COMMON, KNOWN] = [6, 9];

const ELSEWHERE = /^(?:[同见][上下左前].{0,2}|略)?$/;

/** "SPSS：使用" and "c：光速" tell nothing by themselves; among others like them, they do: "社稷：国家", "A：原子性". */
function isTold(pair: Pair, _: number, pairs: Pair[]) {
  const { name, front, back, isAspect, isDefinition, isStated, line } = pair;
  // A heading that asks is answered by all below it, and not by the first sentence there.
  if (ELSEWHERE.test(back) || (isQuestion(pair) && line.isHeading)) return false;
  const isLetter = LETTER.test(front);
  const isClear = isQuestion(pair) || isAspect || isDefinition || isStated || name.includes('的');
  if (isClear || !(isLetter || rarityOf(back) < COMMON)) return true;
  // "籍贯" of one writer, and of the next
  if (pairs.some((one) => one.front !== front && one.name === name)) return true;
  const others = pairs.filter((one) => one.front !== front && one.line.above === line.above);
  const areAlike = others.filter((one) => (isLetter ? LETTER.test(one.front) : rarityOf(one.back) < KNOWN));
  return 2 * areAlike.length > others.length;
}

/** What a text tells, to be asked for. */
export const askedIn = (pages: string[]) =>
  askedOf(
    pairsIn(pages)
      .map((pair) => ({ ...pair, back: written(pair.back) }))
      .filter(isTold),
  );

/** What is said of several things is an aspect of them, where several such are said of one. */
function askedOf(pairs: Pair[]): Asked[] {
  const halves = pairs.map((pair) => (isQuestion(pair) ? undefined : OF.exec(pair.front)) ?? []);
  const things = grouped(halves, ([, thing]) => thing);
  const all = pairs.map(({ back: whole, ...told }, place): Asked => {
    const pair = { ...told, whole, back: whole.replace(/(?<=.)。.*$/s, ''), beside: [], all: [], same: [] };
    const [, thing = '', aspect = ''] = halves[place] ?? [];
    const isTold = pair.isAspect || (pair.isStated && !pair.isDefinition) || isAspect(aspect);
    const isOf =
      thing && !/最/.test(thing) && ((isTold && isThing(thing)) || (things.get(thing)?.length ?? 0) > 1);
    return {
      ...pair,
      ...(isOf ? { below: '', thing, aspect } : { ...headed(pair), aspect: '' }),
      link: linkOf(pair),
    };
  });
  for (const beside of grouped(all, ({ aspect, line }) => aspect || listOver(line)).values())
    for (const one of beside) Object.assign(one, { beside, all });
  for (const same of grouped(all, ({ thing }) => thing).values())
    for (const one of same) Object.assign(one, { same });
  return all;
}

/** "口温" below "正常值"; "r" says only below its heading what it is. */
function headed(pair: Pair) {
  const { front, line } = pair;
  const [heading = ''] = (LETTER.test(front) && /^.{1,12}$/.exec(line.above?.text ?? '')) || [];
  const [, below = heading, thing = front] = (!isQuestion(pair) && /^(.+)：(.+)$/.exec(front)) || [];
  return { below: withoutAsides(below).replace(/【[^】]*】|[^\p{L}\d）》”"]+$/gu, ''), thing };
}

/** "鸦片战争", but neither "区分量变和质变" nor "第一个党" */
const isThing = (words: string) => !/^(?:v.|m)|p/.test(kindsIn(words));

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

/** "1840", "1911年10月10日" */
const DATE = /^(?:公元)?前?(?:\d{2,4}年(?:\d+月(?:\d+日)?)?$|(?:1\d|20)\d\d(?:$|[.—–-]\d))|年代$/;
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
const LIST =
  /^(?![能可会应不被须表])[^，,。；：、—（()）\s是]{1,14}(?:[、\n][^，,。；：、—（()）\s是]{1,14})+$/;
export const itemsOf = ({ back, link }: Asked) =>
  LIST.test(back) && link !== '' ? back.split(/[、\n]/) : [];
/** "三要素" and "凭证" name kinds, whose members a list tells. */
export const isKind = (thing: string, items: string[]) =>
  items.length > 1 &&
  (/[二三四五六七八九十]/.test(thing) || items.every((item) => item.at(-1) === thing.at(-1)));
/** "5年", "不低于180mm" */
const QUANTITY = /^(?:[不约最人一][^\d=]{1,4}|[≥≤<>＜＞]\s?)?\d+(?:[.~～-]\d+)?[^\d=+]{0,4}$/;

/** A pair as one would ask for it in words. */
export function openQuestion(asked: Asked) {
  const { front, back, thing, aspect, link, isDefinition } = asked;
  const [topic, name] = [topicOf(asked), nameOf(asked)];
  if (isQuestion(asked)) return /^[简试论]述|[?？。]$/.test(front) ? front : `${front}？`;
  if (DATE.test(thing)) return `${name}发生了什么？`;
  if (isDefinition) return isForeign(thing) ? `“${thing}”是什么意思？` : `什么是${thing}？`;
  const isLong = !isForeign(back) && (back.length > LONGEST_VALUE || /[，；]/.test(back));
  // "醉酒驾驶机动车的，…", "肺动脉里流的是…", "脊柱损伤的病人不能…"
  if (/(?:[的是为有起]|包括)$/.test(name) || link === '，' || (isVerbal(asked) && (aspect || !isLong)))
    return `${topic}把这句话说完整：${name}${link ?? ''}……`;
  if (aspect ? itemsOf(asked).length : isKind(thing, itemsOf(asked))) return `${topic}${name}有哪些？`;
  if (aspect || /最/.test(name)) return `${topic}${name}是什么？`;
  if (QUANTITY.test(back) && !/^\d/.test(thing)) return `${topic}${name}是多少？`;
  return `${topic}${isLong ? `简述${quoted(name)}的要点。` : `${quoted(name)}对应的是什么？`}`;
}
