import { ASKING } from './asks';
import { namesThing, partedIn } from './borders';
import { nameOf } from './headings';
import type { Line } from './lines';

/** Parts of a book that ask or refer and tell nothing. */
const TELLS_NOTHING = new RegExp(
  [
    '(?:[练复]?习|试|[小例真考]|思考|自测|检测|选择|判断|填空|简答|论述|计算|应用)题\\s*[\\d.]*$',
    '^(.)一\\1$|(?:自测|参考答案|参考文献|思考[与·]讨论|问题探讨)\\s*[\\d.]*$',
    '^(?:课后|课堂|随堂|本章|本节|单元|章末|综合|概念|达标|巩固|拓展|实践|小组|常见|命题|答题)*(?:练习|作业|检测|测试|测验|小测|活动|讨论|问题|思考|探究|陷阱)(?:[与和·].{1,4})?\\s*[\\d.]*$',
    '^(?:.{0,6}链接|跋|示例|举例|例子|记住|提取要点|推荐(?:优先)?阅读|参见|see also.*|参考(?:资料)?|来源|作者|译者|校[译订对]者?|维护[人者]|版权|许可|(?:背景和)?[感致鸣]谢)$',
    '(?:exercises?|references|bibliography|questions)$',
  ].join('|'),
  'i',
);
export const isContents = (title: string) =>
  /^(?:目\s*[录次]|[图表]\S{0,2}(?:目录|清单)|(?:table of )?contents|list of (?:tables|figures))$/i.test(
    title,
  );
/** "测试" may as well head what a book says of tests. */
const MAY_TELL = /^(?:练习|作业|检测|测[试验]|活动|讨论|问题|思考|探究)$/;
/** "白盒测试依据程序内部逻辑", but neither "说出细胞膜的功能" nor "小组讨论：…" */
function says({ text }: Line) {
  const { name } = partedIn(text) ?? {};
  return !!name && namesThing(name) && !TELLS_NOTHING.test(name);
}
export function isExercise({ text, below, isTitle }: Line) {
  const name = nameOf(text);
  if (!below.length || isTitle || !TELLS_NOTHING.test(name)) return false;
  return !MAY_TELL.test(name) || !below.some(says) || below.some((line) => ASKING.test(line.text));
}

/** A question with its options tells nothing, and most of the options are wrong. */
export function withoutQuestions(text: string) {
  if (!ASKING.test(text)) return text;
  const left: string[] = [];
  for (const line of text.split('\n')) {
    if (!/^[A-H]\s?[.．、]/.test(line)) left.push(line);
    else if (line.startsWith('A'))
      left.length = Math.max(
        0,
        left.findLastIndex((one) => one),
      );
  }
  return left.join('\n');
}
