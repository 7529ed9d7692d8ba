import type { Turn } from '../turn';
import { meantBy } from './understanding';

/** "明天五点提醒我取蛋糕 对了 青光眼为啥不能用阿托品", "改成十点半吧，再加一条下午三点拿报告" */
const BESIDES =
  /[\s，,。；;！!？?]+(?:(?:对了|话说|顺便问)[一下个]*[\s，,]*|(?=另外(?![两三几剩])|还有(?![\d一两二三四五六七八九十半])|再[加记来]))/;

/** A turn for each thing that a message wants, where these are of different kinds. */
export function wishesIn(turn: Turn): Turn[] {
  const each = turn.message.split(BESIDES).map((message) => ({ ...turn, message }));
  return new Set(each.map((one) => meantBy(one)?.does)).size > 1 ? each : [turn];
}
