import { LONGEST, read, type Told } from '../learnt/read';
import type { Turn } from '../turn';
import { ASKS_TO_REMIND, type Meant, meantBy } from './understanding';

/** "明天五点提醒我取蛋糕 对了 青光眼为啥不能用阿托品", "改成十点半吧，再加一条下午三点拿报告" */
const BESIDES =
  /[\s，,。；;！!？?]+(?:(?:对了|话说|顺便问)[一下个]*[\s，,]*|(?=另外(?![两三几剩])|还有(?![\d一两二三四五六七八九十半])|再[加记来]))/;

const IN_SOME_PART = /[\s，,。；;！!？?]+/g;
const namesAll = ({ parts }: Told) =>
  parts.some(({ is }) => is === 'thing') && parts.some(({ time }) => time?.minutes ?? time?.clock);
/** Says by itself what it wants, of what, and when. */
function isWhole(meant: Meant | undefined) {
  if (meant?.does === 'plan') return namesAll(read(meant.said.at(-1) ?? '', 'planner'));
  if (meant?.does === 'change') return meant.told.names.length > 0;
  return !!meant && 'told' in meant && namesAll(meant.told) && ASKS_TO_REMIND.test(meant.told.said);
}

/** A turn for each thing that a message wants, where these are of different kinds. */
export function wishesIn(turn: Turn): Turn[] {
  const { message } = turn;
  const saying = (message: string) => ({ ...turn, message });
  const areApart = (...each: Turn[]) => new Set(each.map((one) => meantBy(one)?.does)).size > 1;
  const each = message.split(BESIDES).map(saying);
  if (each.length > 1 && areApart(...each)) return each;
  // "刑法每晚八点一小时 学两周 明早七点提醒我跑步"
  const parts = message.length > LONGEST ? [] : [...message.matchAll(IN_SOME_PART)];
  for (const { index, 0: between } of parts.reverse()) {
    const [first, rest] = [saying(message.slice(0, index)), saying(message.slice(index + between.length))];
    if (areApart(first, rest) && isWhole(meantBy(first)) && isWhole(meantBy(rest)))
      return [...wishesIn(first), rest];
  }
  return [turn];
}
