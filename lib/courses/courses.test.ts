import { expect, test } from 'vitest';
import type { Course } from '@/lib/api/courses';
import { getCategoryBadge, getDifficultyBadge, hash32 } from './badges';
import { coursesToDiscover } from './market';
import { categoryOptions, overviewOf } from './overview';
import { formatCourseTitle } from './title';

const VIDEO = 'https://www.bilibili.com/video';

test.each([
  [null, '未命名课程', undefined],
  [' 线性代数 ', '线性代数', undefined],
  [`${VIDEO}/BV1xx411c7mD?p=2`, 'BV1xx411c7mD', 'B站视频'],
  [`${VIDEO}/av170001`, '哔哩哔哩视频', 'B站视频'],
  ['https://www.example.com/a?from=bilibili.com', 'example.com', '链接课程'],
  ['https://[', 'https://[', '链接课程'],
])('a course called %s is shown as %s', (title, shown, source) => {
  expect(formatCourseTitle(title)).toEqual({ title: shown, source });
});

test.each([
  ['考研数学', '📐 数学'],
  [' 考研 ', '🎓 考研'],
  ['C++ 入门', '💻 编程'],
  ['摄影', '📓 摄影'],
  ['  ', '📌 未分类'],
])('the category %s has the badge %s', (category, badge) => {
  const { emoji, label } = getCategoryBadge(category);
  expect(`${emoji} ${label}`).toBe(badge);
});

test('the look of any other category stays the same everywhere', () => {
  expect(hash32('abc')).toBe(96354);
  expect(hash32('摄影与摄像后期制作')).toBeGreaterThan(0);
});

test('a difficulty is known by its English or its Chinese word', () => {
  const labels = [' Advanced ', '零基础入门', 'beginner-friendly', ''].map(
    (difficulty) => getDifficultyBadge(difficulty)?.label,
  );
  expect(labels).toEqual(['高级', '入门', undefined, undefined]);
});

test('there is nothing to discover in own courses, in what they were copied from, and in decks', () => {
  const own = [
    { id: 7, forked_from_id: '3' },
    { id: 8, forked_from_id: null },
  ];
  const found = [3, 4, 5, 4, 7].map((id) => ({
    id,
    title: '',
    course_type: id === 5 ? 'flashcard_deck' : null,
  }));
  expect(coursesToDiscover(found, own).map(({ id }) => id)).toEqual([4]);
});

const course = (id: number, done: number, total: number, last_activity_at = '', more = {}): Course => ({
  id,
  title: '',
  last_activity_at,
  ...more,
  user_progress: { completed_nodes: done, total_nodes: total },
});

test('the course to go on with is the one learned last, then the one furthest along', () => {
  const courses = [
    course(1, 3, 3, '2026-03-09T00:00:00Z'),
    course(2, 0, 0),
    course(3, 1, 4, '2026-03-07T00:00:00Z'),
    course(4, 2, 4, '2026-03-07T00:00:00Z'),
    course(5, 0, 9),
  ];
  const { next, ...counts } = overviewOf(courses);
  expect(next?.id).toBe(4);
  expect(counts).toEqual({ total: 5, learning: 2, completed: 1, isAllDone: false });
  expect(overviewOf(courses.slice(0, 2))).toMatchObject({ isAllDone: true });
  expect(overviewOf(courses.slice(1, 2))).toMatchObject({ next: { id: 2 }, isAllDone: false });
});

test('categories count what is called alike, and what has no name', () => {
  const courses = [' 数学', null, '数学', '  '].map((category, id) => course(id, 0, 1, '', { category }));
  expect(categoryOptions(courses).map(({ label }) => label)).toEqual(['全部 4', '数学 2', '未分类 2']);
});
