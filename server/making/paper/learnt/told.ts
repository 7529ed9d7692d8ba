import { withoutPoints } from '../answers';
import { labelsIn, type Mark, markOf, wordsOf } from '../marks';
import type { Piece } from './pieces';

/** "材料：…", "【背景资料】", "情景一：…", "阅读材料，回答问题。", "【不定项】某公司…" */
const TO_READ =
  /^(?:[【[(（]?(?:给定|背景|一般)?(?:案例|案情|材料|资料|情[境景]|背景|病案)(?:介绍|分析)?\s*[（(]?[一二三四五\d]?[)）]?(?:[：:】\])）]|\s|$)|阅读.{0,20}(?:材料|资料|短文|案例|文字)|【(?:不定项|综合|案例|材料)[^】]*】.)/;
/** What asks without a question mark begins with what is to be done. */
const ASKS =
  /[?？]|_{2,}|[(（]\s*[)）]|^(?:问题?[:：]\s*)?(?:请|试|结合|根据|依据|运用|用|从|联系|针对|说[明说]|分析|评[价析]|谈谈|概括|指出|写出|列举|简[述要]|[论试]述|解释|判断|比较|计算|赏析|归纳|[举提给]出)/m;
/** "问题：", "请回答第4～5题。" */
export const LEADS =
  /^(?:问题|.{0,6}(?:要求|讨论|思考))[】\]]?[:：]?$|^【\p{Script=Han}{2,6}(?<!题)】$|(?:回答|完成)[^。？?]{0,12}(?:题|要求)?[。:：]?$/u;

/** What is counted like the later ones stands below what is counted like the earlier ones. */
const depthOf = ({ shape }: Partial<Mark> = {}) =>
  ['一', '(一', '1', '(1', '①'].indexOf(shape?.replace(/[^(一1①]/g, '') ?? '');

function linesOf(pieces: Piece[], found: string[]) {
  const starts = [...pieces.keys()].filter((at) => pieces[at]?.isFirst);
  return starts.map((from, place) => {
    const to = starts[place + 1] ?? pieces.length;
    const role = found.slice(from, to).join('');
    const words = wordsOf(pieces.slice(from, to).reduce((line, { text }) => line + text, ''));
    const mark = markOf(words);
    const own = withoutPoints(mark?.number ? mark.text : words);
    const isTold = TO_READ.test(words) || TO_READ.test(own);
    // "二、情景：半夜停电了。" is no heading either.
    const leads = LEADS.test(own) || (isTold && role.startsWith('H') && own.endsWith('。'));
    return {
      from,
      to,
      role,
      mark,
      isTold,
      asks: !leads && ASKS.test(own.replace(/“[^”]*”?|「[^」]*」?/g, '')),
      isCounted:
        /^[QT]/.test(role) && !!mark && (!!mark.number || /^\P{L}/u.test(mark.shape)) && !TO_READ.test(words),
      isOver: /^O|K/.test(role) || labelsIn(words).length > 0 || (role.startsWith('H') && !leads),
    };
  });
}

/**
 * A paper tells something that asks nothing, and then asks about it: once, or in points that it counts. Nothing that stands
 * before the first question answers one.
 */
export function withTold(pieces: Piece[], found: string[]) {
  const roles = [...found];
  const lines = linesOf(pieces, found);
  let done = 0;
  for (const [at, { from, isTold, isOver, mark, role, asks }] of lines.entries()) {
    if (isOver || from < done || !(isTold || /^[QT]/.test(role))) continue;
    let hasAsked = !isTold && !role.startsWith('T');
    // No text has more lines.
    const ahead = lines.slice(at + 1, at + 200);
    const length = ahead.findIndex((line) => {
      const isNext = line.isCounted || line.isOver || (hasAsked && line.isTold);
      hasAsked ||= line.asks;
      return isNext;
    });
    const next = ahead[length];
    const own = lines.slice(at, at + 1 + (next ? length : ahead.length));
    const last = own.findLast((line) => line.asks && (isTold || !/^[AE]/.test(line.role)));
    const isBelow = next?.isCounted && (depthOf(next.mark) > depthOf(mark) || next.mark?.number === 1);
    const take = (begin: string, to = own.at(-1)?.to ?? 0) => {
      roles.fill(begin.toLowerCase(), from, to);
      roles[from] = begin;
      done = to;
    };
    if (isBelow && (!last || next.mark?.shape.startsWith('('))) take('T');
    // What begins as a question keeps its answers.
    else if (last ? !asks : isTold) take('Q', last && /^q/i.test(last.role) ? last.from + 1 : last?.to);
  }
  return roles;
}
