import { headingsOver } from '../study/lines';
import type { Pair } from '../study/pairs';
import { lettersIn } from '../study/told';

/** How an explanation leads to the sentence that a question was made from. */
export const CITED = '依据：';
/** Older questions that are answered in words say this in its place. */
const WITHOUT_SOURCE = '答出要点即可，不必与参考答案一字不差。';

/** What a text says of something, letter for letter, and where it stands. */
export function citedFrom({ text, back, line }: Pair) {
  const further = back.split(/[\n；：]/).filter((part) => !text.includes(part));
  const headings = headingsOver(line).flatMap((one) => (one.isTitle ? [] : one.text.replace(/[：:]$/, '')));
  return `${CITED}“${[text, ...further].join('\n')}”${headings.length ? `（${headings.join(' › ')}）` : ''}`;
}

/** "是", "属于" */
const LONGEST_LINK = 2;
/** Whether more was written than what is asked: a condition, an exception, or something else that puts it right. */
export const isPart = ({ text, name, whole }: Pick<Pair, 'text' | 'name'> & { whole: string }) =>
  lettersIn(text).length > lettersIn(name + whole).length + LONGEST_LINK;

/** The explanation of a question that was made from a text says nothing more than that text. */
export const isMade = (explanation: string) =>
  explanation.includes(CITED) || explanation.includes(WITHOUT_SOURCE);
