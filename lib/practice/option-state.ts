/*
 * Compares an option's label with the learner's selection and with the right answer, reading all
 * three by the same normalising rule, so that differences in notation don't count.
 */
import { isMultipleChoice, normalizeAnswer, type Question, splitLabels, type Verdict } from './questions';

export type OptionState = { picked: boolean; verdict?: Verdict };

/** Picked or not; and once the answer shows, right, wrongly picked, or neither. */
export function optionState(
  item: Question,
  label: string,
  selection: string,
  answerShown: boolean,
): OptionState {
  const labelsOf = (text?: string | null) =>
    isMultipleChoice(item) ? splitLabels(text) : new Set([normalizeAnswer(text)]);
  const option = normalizeAnswer(label);
  const picked = labelsOf(selection).has(option);
  if (!answerShown) return { picked };
  if (labelsOf(item.answer).has(option)) return { picked, verdict: 'correct' };
  // A right option has already returned above, so picking this one can only be wrong.
  return { picked, verdict: picked ? 'wrong' : undefined };
}
