import { wordsOf } from './words';

/** Words that turn a statement into its opposite. */
const PAIRS =
  `增大 减小 | 增加 减少 | 增多 减少 | 增强 减弱 | 升高 降低 | 上升 下降 | 提高 降低 | 增长 下降 | 扩大 缩小 | 加快 减慢 | 变大 变小
 | 加速 减速 | 促进 抑制 | 吸收 释放 | 吸热 放热 | 吸引 排斥 | 大于 小于 | 高于 低于 | 多于 少于 | 早于 晚于 | 先于 后于 | 成正比 成反比 | 正比 反比
 | 正相关 负相关 | 方向相同 方向相反 | 大小相等 大小不等 | 有利于 不利于 | 有效 无效 | 有权 无权| 允许 禁止
 | 合法 违法 | 内侧 外侧 | 双层 单层 | 单向 双向 | 越大 越小 | 越高 越低 | 越多 越少 | 越强 越弱 | 越快 越慢 | 越长 越短
 | 较大 较小 | 较高 较低 | 较多 较少 | 较强 较弱 | 较快 较慢 | 较长 较短 | 有限 无限 | 必然 偶然 | 客观 主观 | 可逆 不可逆
 | 顺时针 逆时针 | 向上 向下 | 易溶于 难溶于`
    .split('|')
    .map((pair) => pair.trim().split(' ') as [string, string]);

/** The first pair that names a word tells its opposite. */
const opposites = new Map([...PAIRS, ...PAIRS.map(([one, other]) => [other, one] as const)].reverse());
const LONGEST = Math.max(...[...opposites.keys()].map(({ length }) => length));

export type Change = { at: number; right: string; wrong: string };

/** Nobody aims at the opposite, or names it among other things; and "前摄抑制是…" is a name. */
const AIM_OR_ROW = /[或者和与也既]$|、[^，。、]{0,4}$|(?:^|[，。；])为了?[^，。；是]*$/;
const GOES_ON = /^(?:[^，。、]{0,4}、|[和与或称自是指：]|分[为成])/;
/** "不会减少" says nothing of an increase, and a changed condition or exception nothing of what holds. */
const DENIED = /(?:[不没未无]|防止|避免|反对)[^，。；]*$/;
const DENIES = /^[^，。；]*(?:不|没有|无法|的，)|除外/;

const ANY = new RegExp([...opposites.keys()].join('|'));

/** The last word of a sentence that can be exchanged for its opposite. */
export function oppositeIn(text: string): Change | undefined {
  if (!ANY.test(text)) return;
  let at = 0;
  const joints = new Set([0, ...wordsOf(text).map(({ word }) => (at += word.length))]);
  return [...joints].flatMap((joint) => opposedAt(text, joint, joints)).at(-1);
}

function opposedAt(text: string, at: number, joints: Set<number>): Change[] {
  for (let length = LONGEST; length > 1; length--) {
    const right = text.slice(at, at + length);
    const wrong = opposites.get(right);
    if (right.length < length || !wrong || !joints.has(at + length)) continue;
    const [before, after] = [text.slice(0, at), text.slice(at + length)];
    const isDenied = DENIED.test(before) || DENIES.test(after);
    // What a sentence begins with belongs to the name of its subject: "无权代理人…"
    return at > 0 &&
      !text.includes(wrong) &&
      text.split(right).length === 2 &&
      !isDenied &&
      !AIM_OR_ROW.test(before) &&
      !GOES_ON.test(after)
      ? [{ at, right, wrong }]
      : [];
  }
  return [];
}
