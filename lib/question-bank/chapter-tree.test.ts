import { expect, test } from 'vitest';
import type { QuestionBankGroup } from '@/lib/api/question-banks';
import { flattenGroups, rolledUp, shownChapters } from './chapter-tree';

const group = (id: number, parent_id: number | null, children: QuestionBankGroup[] = []) => ({
  id,
  parent_id,
  title: String(id),
  question_count: 0,
  children,
});
const chapters = flattenGroups([
  group(1, null, [group(2, 1, [group(3, 2)]), group(4, 1)]),
  group(5, null),
  // No card leads to this one.
  group(6, 99),
]);
const shown = (...open: number[]) =>
  shownChapters(chapters, new Set(open)).map(
    ({ chapter, depth, isLast }) => `${'-'.repeat(depth)}${chapter.id}${isLast ? '.' : ''}`,
  );

test('chapters unfold under the card of their highest, and keep what was unfolded below', () => {
  expect(shown()).toEqual(['1.', '5.']);
  expect(shown(1)).toEqual(['1', '-2', '-4.', '5.']);
  expect(shown(1, 2, 5)).toEqual(['1', '-2', '--3', '-4.', '5.']);
  expect(shown(2)).toEqual(['1.', '5.']);
});

test('a chapter counts what was done in all below it', () => {
  const own: Record<number, number> = { 1: 1, 3: 10, 4: 100, 6: 1000 };
  const done = rolledUp(
    chapters,
    ({ id }) => own[id] ?? 0,
    (one, other) => one + other,
  );
  expect(Object.fromEntries(done)).toEqual({ 1: 111, 2: 10, 3: 10, 4: 100, 5: 0 });
});
