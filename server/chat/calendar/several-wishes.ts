import type { Turn } from '../turn';
import { type Meant, meantBy } from './understanding';

/** "明天五点提醒我取蛋糕 对了 青光眼为啥不能用阿托品", "改成十点半吧，再加一条下午三点拿报告" */
const BESIDES =
  /[\s，,。；;！!？?]+(?:(?:对了|话说|顺便问)[一下个]*[\s，,]*|(?=另外(?![两三几剩])|还有(?![\d一两二三四五六七八九十半])|再(?:帮我)?[加记来]))/;
const BREAK = /[\s，,。；;！!]+/g;

/** Something that is to stand in the calendar says by itself what and when, and is like nothing that stands there. */
const isOwn = (meant?: Meant) =>
  meant?.does === 'remind' &&
  !meant.told.names.length &&
  meant.told.parts.some(({ is }) => is === 'thing') &&
  meant.told.parts.some(({ time }) => time?.day ?? time?.every);
const isOfThere = (meant?: Meant) => meant?.does === 'change' && meant.told.names.length > 0;

/** "看牙不去了，明天上午十点提醒我买菜": where one thing that stands there is spoken of, and then something new. */
function cutIn(turn: Turn) {
  for (const { 0: between, index } of turn.message.matchAll(BREAK)) {
    const each = [turn.message.slice(0, index), turn.message.slice(index + between.length)];
    const [one, other] = each.map((message) => meantBy({ ...turn, message }));
    if (isOfThere(one) && isOwn(other)) return each;
  }
}

/** A turn for each thing that a message wants, where these are of different kinds. */
export function wishesIn(turn: Turn): Turn[] {
  const each = turn.message.split(BESIDES).map((message) => ({ ...turn, message }));
  if (new Set(each.map((one) => meantBy(one)?.does)).size > 1) return each;
  return cutIn(turn)?.map((message) => ({ ...turn, message })) ?? [turn];
}
