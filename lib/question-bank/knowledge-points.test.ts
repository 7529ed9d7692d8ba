import { expect, test } from 'vitest';
import { chaptersOf, pointsByChapter } from './knowledge-points';

const group = (group_id: number, parent_id: number | null, points: Record<number, number>, unmarked = 0) => ({
  group_id,
  parent_id,
  group_title: String(group_id),
  question_count: 0,
  knowledge_points: Object.entries(points).map(([id, question_count]) => ({
    id: Number(id),
    title: `考点 ${id}`,
    question_count,
  })),
  no_knowledge_point_count: unmarked,
});

test('a chapter tells of the points below it, each once, the most asked first', () => {
  const ungrouped = { knowledge_points: [], no_knowledge_point_count: 0 };
  const groups = [group(1, null, { 7: 1 }, 1), group(2, 1, { 8: 2, 9: 1 }, 2), group(3, 2, { 7: 3, 9: 1 })];
  const sums = pointsByChapter(chaptersOf({ groups: [...groups, group(4, null, { 7: 5 })], ungrouped }));
  const told = (id: number) => sums.get(id)?.points.map((point) => [point.id, point.question_count]);
  expect(told(1)).toEqual([
    [7, 4],
    [8, 2],
    [9, 2],
  ]);
  expect(sums.get(1)).toMatchObject({ covered: 8, unmarked: 3 });
  expect(told(4)).toEqual([[7, 5]]);
});
