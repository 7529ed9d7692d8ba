import type { Fact } from './study/fact';
import { isEnglish, wordsOf } from './study/words';

export const GAP = '＿＿＿＿';
const gapAt = (text: string, at: number, { length }: string) =>
  text.slice(0, at) + GAP + text.slice(at + length);

/** A sentence with a gap in the place of what it is asked for. */
export const withGap = ({ text, answer }: Fact) => (answer ? gapAt(text, answer.at, answer.text) : text);

/** What is written in one way only: a word without its quotes, a number without its unit. "三年" is also "3年". */
const TYPED =
  /^(《|公元前)?(\d+(?:\.\d+)?(?=\D{1,4}$)(?!型)|(?![一二三四五六七八九十百千])[^\P{Script=Han}的]{2,10}(?=》?$)|[A-Za-z][A-Za-z' -]{1,30}$)/u;

/** The gap for somebody who types, and what else could stand there but for the hint. */
export function typedGap(fact: Fact) {
  const { text, answer } = fact;
  const [, before = '', word] = TYPED.exec(answer?.text ?? '') ?? [];
  // Of a table "考试成绩", but no "打破贵族特权" or "手机磁吸保护套", which can be said in other words.
  const isSaid = word && (word.length > 4 || wordsOf(word).some(({ tag }) => /^[vadpf]$/.test(tag)));
  if (!answer || !word || (fact.question && isSaid)) return;
  const [first] = word;
  const length = isEnglish(word)
    ? `${word.replace(/[^a-z]/gi, '').length} 个字母，以 ${first} 开头`
    : `${word.length} 个字${word.length > 2 ? `，以“${first}”开头` : ''}`;
  return {
    text: gapAt(text, answer.at + before.length, word),
    answer: word,
    hint: /^\d/.test(word) ? '填数字' : length,
  };
}
