import type { QuestionOption } from '@/lib/api/question-banks';
import { ONLY_LETTERS } from './answers';
import type { Asked } from './asked';
import { LETTERS, letterOf, unstressed } from './marks';

/** What counts an option, if anything does: "A.", "（A）", "②", "A=", "A | ", but not "A =SUM(B2)" */
const COUNT =
  /^[^\p{L}\p{N}(（【[“"《]*(?:选项\s*)?[(（【[]?\s*([A-Oa-o](?![A-Za-z])|[①-⑧1-8甲乙丙丁戊アイウエオ](?!\d))(?:[=＝>＞▸|｜]|\s*[=＝>＞▸|｜]\s|\s*[)）】\]]?\s*[.．、:：·]?)\s*/u;
const BULLET = /^(?:[\s>*/○◯●□☐•·▪▲◆■|√–-]|[(（]\s*[)）])+/;

/** Options as they stand. Either all of them are counted, or none: "3 个月" is no third one. */
export function optionsOf(printed: string[]): QuestionOption[] {
  const signs = printed.map((text) => COUNT.exec(text) ?? []);
  const labels = signs.map(([, sign = '']) => letterOf(sign));
  const inTurn = LETTERS.slice(0, labels.length);
  // Where one was lost, or stands with another question, others still have their letters, or a point behind them.
  const isSign = (_: string, at: number) => {
    const [sign = ''] = signs[at] ?? [];
    return sign !== printed[at] && /[A-O]|[^\p{L}\p{N}\s]\s*$/iu.test(sign);
  };
  const areCounted = [...labels].sort().join('') === inTurn || new Set(labels.filter(isSign)).size > 1;
  return printed.map((text, at) => {
    const words = areCounted ? text.slice(signs[at]?.[0]?.length) : text.replace(BULLET, '');
    return {
      label: (areCounted ? labels : inTurn)[at] ?? '',
      text: unstressed(words)
        .replace(/\*\*/g, '')
        .replace(/\s+/g, ' ')
        .replace(/(?<=\S)[\s；;|/／→（(]+$|(?<=^[^(（]+)[)）]\s*$/, '')
        .trim(),
    };
  });
}

/** Things to match: options that only one of several questions has, or one beside each, are for all that letters answer. */
export function shareOptions(own: Asked[], printed: Map<Asked, string[]>) {
  const having = own.filter((one) => printed.get(one)?.length);
  const areShared = having.length === 1 || having.every((one) => printed.get(one)?.length === 1);
  const matched = own.filter(({ answers }) => answers.some((answer) => ONLY_LETTERS.test(answer)));
  const options = having.flatMap((one) => printed.get(one) ?? []);
  // "A. 出島" and "A. 享保の改革" only begin alike.
  const areSeveral = new Set(matched.map(({ answers }) => answers.join()[0])).size > 1;
  if (areShared && areSeveral && matched.length > 2) for (const one of matched) printed.set(one, options);
}
