import { expect, test } from 'vitest';
import type { CourseNode } from '@/lib/api/courses';
import { type ChapterGroup, chapterProgress, chaptersOf, flattenNodeForest } from './chapters';
import { continueTarget } from './continuing';
import { lockedNodes, moveTargets } from './outline';

type Given = [id: number, parent_id: number | null, node_type?: string, status?: CourseNode['status']];
const outline = (...given: Given[]) =>
  given.map(
    ([id, parent_id, node_type = 'lesson', status = 'locked'], sort_order): CourseNode => ({
      id,
      parent_id,
      node_type,
      status,
      sort_order,
      course_id: 1,
      title: String(id),
    }),
  );

/** "1(2 3)" is a chapter 1 with the rows 2 and 3. */
const drawn = (chapters: ChapterGroup[], closed: string[] = []) =>
  chapters
    .map(({ title, inside }) => {
      const rows = flattenNodeForest(inside, new Set(closed));
      return `${title}(${rows.map(({ node, depth }) => '·'.repeat(depth) + node.id).join(' ')})`;
    })
    .join(' ');

const book = outline(
  [1, null, 'chapter'],
  [2, 1, 'section'],
  [3, 2, 'lesson', 'perfect'],
  [4, 3, 'quiz', 'in_progress'],
  [5, 1, 'lesson', 'completed'],
  [6, null, 'chapter'],
  [7, 6, 'section'],
  [8, null],
);

test('chapters hold what lies in them, however deep, and lessons without one stand alone', () => {
  expect(drawn(chaptersOf(book))).toBe('1(2 ·3 ··4 5) 8(8)');
  expect(drawn(chaptersOf(book), ['row 3'])).toBe('1(2 ·3 5) 8(8)');
  expect(drawn(chaptersOf(outline([1, null], [2, 1], [3, 99])))).toBe('学习节点(1 ·2 3)');
  expect(drawn(chaptersOf([]))).toBe('学习节点()');
});

test('whoever can fill an empty directory sees it', () => {
  expect(drawn(chaptersOf(book, true))).toBe('1(2 ·3 ··4 5) 6(7) 8(8)');
});

test('progress counts what lies right in a chapter, and every lesson', () => {
  const [first] = chaptersOf(book);
  expect(first && chapterProgress(first)).toEqual({ chapters: '1/1', lessons: '2/3', percent: 67, begun: 1 });
});

test('two ends of an outline are free, and whatever leads to others is open', () => {
  expect([...lockedNodes(book)]).toEqual([7, 8]);
  const same = [
    { id: 9, sort_order: 1 },
    { id: 4, sort_order: 1 },
    { id: 7, sort_order: 0 },
  ];
  expect([...lockedNodes(same)]).toEqual([9]);
});

test('a course goes on where its learner was last', () => {
  const begun = outline([1, null, 'lesson', 'in_progress'], [2, null, 'lesson', 'in_progress'], [3, null]);
  const goneOn = [null, 2, 3].map((last) => continueTarget(begun, last)?.id);
  expect(goneOn).toEqual([1, 2, 1]);
});

test('nothing moves into itself, or to where it lies', () => {
  const targetsOf = (id: number) => {
    const node = book.find((one) => one.id === id);
    return node && moveTargets(node, book).map((target) => target.id);
  };
  expect(targetsOf(1)).toEqual([6, 7]);
  expect(targetsOf(3)).toEqual([0, 1, 6, 7]);
});
