import { expect, test } from 'vitest';
import { getCategoryBadge, getDifficultyBadge, hash32 } from './badges';
import { excludeMarketCourseIdsFromMyCourses } from './market';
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

test('the market hides own courses and what they were copied from', () => {
  const own = [{ id: 7, forked_from_id: '3' }, { id: 8, forked_from_id: null }, { id: 0 }];
  expect([...excludeMarketCourseIdsFromMyCourses(own)]).toEqual([7, 3, 8]);
});
