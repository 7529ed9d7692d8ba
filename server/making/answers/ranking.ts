import { sum } from '@/lib/sum';
import { likeliestOf, type Seen } from '../../learnt/weights';
import type { Passage } from './passages';

/** What was learnt: which passage is the likeliest to answer, and whether that one does. */
export const LIKELY = 'server/making/answers/learnt/likely.txt';
export const ANSWERS = 'server/making/answers/learnt/answers.txt';

/** Without any of these a passage has nothing to do with a question. */
const COMMON = ['above', 'lettersAbove', 'others', 'furtherTitle', 'furtherSame', 'alikeTitle', 'alikeSame'];

export type Found = { passage: Passage; look: Seen; likely: number };

/** What is less likely isn't looked at, and so many are enough. */
const [LEAST, MOST] = [1e-3, 30];

/** So likely, compared with what was found before, a list or a part of it may take its place. */
const LISTED = 0.1;

/** So much more speaks for what names the answer, where that is known, or else another option. */
const [ANSWER, OTHER] = [6, 3.5];
const namingIn = ({ answer = 0, other = 0 }: Seen = {}) => Math.exp(Math.max(ANSWER * answer, OTHER * other));

/**
 * The likeliest passages first; what others repeat counts for the first of them. What tells of another one than is asked
 * for answers nothing, however much it is like an answer.
 */
export function rankedBy(looks: Seen[], passages: Passage[]): Found[] {
  const worth = likeliestOf(LIKELY, looks).map((likely, at) => likely * namingIn(looks[at]));
  const all = sum(worth);
  const likely = worth.map((one) => one / all);
  const found: Found[] = [];
  const order = passages
    .map((passage, at) => ({ passage, look: looks[at] ?? {}, likely: likely[at] ?? 0 }))
    .filter(({ look, likely }) => likely > LEAST && !look.another && COMMON.some((name) => look[name]))
    .sort((one, other) => other.likely - one.likely)
    .slice(0, MOST);
  for (const one of order) {
    const { said } = one.passage;
    const same = found.find(({ passage }) => passage.said.includes(said) || said.includes(passage.said));
    if (!same) found.push(one);
    else {
      // A list answers what is asked of its heading, and what is within it only what that doesn't tell.
      const [list, part] = said.includes(same.passage.said) ? [one, same] : [same, one];
      const better = part.look.tells || !list.passage.isList ? part : list;
      if (better === one && one.likely > LISTED * same.likely)
        Object.assign(same, { passage: one.passage, look: { ...part.look, tells: one.look.tells } });
      same.likely += one.likely;
    }
  }
  return found;
}

/** What is found, against no answer at all. */
export const againstNone = ({ look, likely }: Found): Seen[] => [{ ...look, likely }, { none: 1 }];
export const suretyOf = (found: Found) => likeliestOf(ANSWERS, againstNone(found))[0] ?? 0;
