import { ASKING } from './asks';
import { nameOf } from './headings';
import type { Line } from './lines';

/** Parts of a book that ask or refer and tell nothing. */
const TELLS_NOTHING = new RegExp(
  [
    '(?:[练复]?习|试|[小例真考]|思考|自测|检测|选择|判断|填空|简答|论述|计算|应用)题\\s*[\\d.]*$',
    '^(?:课后|课堂|随堂|本章|本节|单元|章末|综合|达标|巩固|拓展|小组)*(?:练习|作业|检测|小测|自测|思考|探究)(?:[与和·].{1,4})?\\s*[\\d.]*$',
    '^(?:参考答案|参考文献|参考资料|推荐阅读|思考与讨论|问题探讨|示例|举例|来源|作者|版权|许可|致谢)$',
    '(?:exercises?|references|bibliography|questions)$',
  ].join('|'),
  'i',
);
export const isContents = (title: string) =>
  /^(?:目\s*[录次]|[图表]\S{0,2}(?:目录|清单)|(?:table of )?contents|list of (?:tables|figures))$/i.test(
    title,
  );
export const isExercise = ({ text, below, isTitle }: Line) =>
  below.length > 0 && !isTitle && TELLS_NOTHING.test(nameOf(text));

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
