/*
 * Checks how reviewed questions are sorted into chapters and types, how a drafted paper becomes a
 * request, and which rows a mock exam starts with. The cases run on plain objects, without a
 * server.
 */
import { expect, test } from 'vitest';
import type { QuestionBankGroup } from '@/lib/api/question-banks';
import { missingIn, newDraft, newRule, requestOf } from './compose';
import { minutesFor, mockRows, passMarkOf, pointsOf } from './mock-exam';
import { buildGroupPathMap, type ReviewedQuestion, sectionsOf, typeChips } from './reviews';

const group = (id: number, title: string, ...children: QuestionBankGroup[]): QuestionBankGroup => ({
  id,
  title,
  children,
  parent_id: null,
  question_count: 0,
});
/**
 * The cast lets a question carry just the fields that sorting reads.
 */
const question = (id: number, group_id: number | null, question_type = 'single_choice') =>
  ({ id, group_id, question_type }) as ReviewedQuestion;

test('questions stand under their chapters, in the order in which these come', () => {
  const paths = buildGroupPathMap([
    group(1, '力学', group(2, '惯性')),
    group(3, '', group(4, '光学')),
    group(5, '光学'),
  ]);
  // Positions become ids and the listed values chapter ids. Chapter 3 has an empty title, so its
  // child 4 gets the bare path "光学", the same as chapter 5; both fall into one section, numbered
  // 1,2. Chapter 9 isn't in the tree and is named by its id.
  const questions = [2, 1, null, 3, 4, 5, 9].map((group_id, place) => question(place, group_id));
  expect(
    sectionsOf(questions, paths).map(({ title, data }) => `${title} ${data.map(({ place }) => place)}`),
  ).toEqual(['力学 / 惯性 1', '力学 1', '未分组 1', '章节 3 1', '光学 1,2', '章节 9 1']);
  expect(
    typeChips([question(1, 1), question(2, 1, 'coding'), question(3, 1)]).map(({ label, count }) => [
      label,
      count,
    ]),
  ).toEqual([
    ['全部', 3],
    ['单选', 2],
    ['编程', 1],
  ]);
});

test('a paper is asked for by what was filled in', () => {
  const draft = newDraft('题库');
  expect([draft.title, missingIn(draft), missingIn({ ...draft, title: ' ' })]).toEqual([
    '题库 - 试卷',
    null,
    '请填写试卷标题',
  ]);
  // A duration of 0 must not show up in the request. The total is 5 questions × 2 points = 10.
  expect(requestOf({ ...draft, duration: 0, rules: [{ ...newRule(), difficulty: 'hard' }] }, 3)).toEqual({
    title: '题库 - 试卷',
    bank_id: 3,
    total_score: 10,
    mode: 'rules',
    rules: [{ difficulty: 'hard', count: 5, score: 2 }],
  });
  const byHand = { ...draft, mode: 'manual' as const };
  expect(missingIn(byHand)).toBe('请至少勾选 1 道题');
  // Ids go out in numeric order, whatever the order of choosing.
  expect(requestOf({ ...byHand, chosen: [30, 7, 12] }, 3)).toMatchObject({ item_ids: [7, 12, 30] });
});

test('a mock exam begins with what the bank has', () => {
  const stats = Object.entries({ open_ended: 3, single_choice: 50, true_false: 0, x: 4, y: 9 });
  const rows = mockRows(stats.map(([question_type, count]) => ({ question_type, count })));
  // Types with no questions drop out, 50 is cut to 10, and the unknown types come last, the larger
  // first.
  expect(rows.map(({ key, count, score }) => [key, count, score])).toEqual([
    ['single_choice', 10, 1],
    ['open_ended', 3, 2],
    ['y', 9, 1],
    ['x', 4, 1],
  ]);
  expect([7, 30, 45, 0].map(minutesFor)).toEqual([15, 45, 70, 5]);
  // 10×1 + 3×2 + 9×1 + 4×1 = 29, and 26.1 is 60% of 43.5.
  expect([pointsOf(rows), passMarkOf(43.5)]).toEqual([29, 26.1]);
});
