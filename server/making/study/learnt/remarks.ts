import { type Look, likeliestIn, type Roles, stepOf } from '../../../learnt/roles';
import { couplesIn, wordsOf } from '../words';

/** What is said of the matter ("M"), or what its writer adds for themselves ("X"): "这题上回丢了4分" */
export const REMARKS: Roles = {
  roles: ['M', 'X'],
  within: [],
  file: 'server/making/study/learnt/remarks.txt',
};

const CLAUSE = /[^\s，。；！!？?（）()…~～]+/gu;
/** What stands between the signs of a text. */
export const clausesIn = (text: string) =>
  Array.from(text.matchAll(CLAUSE), ({ 0: text, index: from }) => ({ text, from, to: from + text.length }));

const LENGTHS = [2, 4, 6, 8, 12, 16, 24];
/** Its words and characters, each two that stand together, and its length. */
export function lookOf(clause: string): Look {
  const words = ['', ...wordsOf(clause).map(({ word }) => word), ''];
  const pairs = words.slice(1).map((word, at) => `${words[at]} ${word}`);
  return {
    words: [...words, ...pairs, ...couplesIn(clause), `${stepOf(clause.length, LENGTHS)}`],
    after: '',
  };
}

/** "adj." is no remark, and "3月" needs more beside it. */
const IN_CHINESE = /\p{Script=Han}{2}/u;
/** How much more has to speak for a remark, unless it goes on with one. */
const SURE = 8;
/** Whether somebody says it to themselves: "这题上回丢了4分" */
export function isRemark(clause: string, goesOn = false) {
  if (!IN_CHINESE.test(clause)) return false;
  const [first, second] = likeliestIn(lookOf(clause), REMARKS);
  return first?.role === 'X' && first.worth - (second?.worth ?? 0) > (goesOn ? 0 : SURE);
}

/** Whether a text says nothing else. */
export function areRemarks(text: string) {
  const clauses = clausesIn(text);
  return clauses.length > 0 && clauses.every((one) => isRemark(one.text));
}
