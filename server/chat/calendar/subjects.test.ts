/*
 * Checks that titles split into full subject names, while compound names stay whole.
 */
import { expect, test } from 'vitest';
import { subjectsIn } from './subjects';

// The known names matter only in the last row: "法规与政策重点" contains "法规与政策", so 与 doesn't split, but
// 和 does.
test.each([
  ['语文化学历史', '语文 化学 历史'],
  ['语数英', '语文 数学 英语'],
  ['物理化学、生物', '物理 化学 生物'],
  ['中考政史地', '政治 历史 地理'],
  ['综合素质和教育学', '综合素质 教育学'],
  // These are one.
  ['生物化学', '生物化学'],
  ['考研英语', '考研英语'],
  ['生理', '生理'],
  ['综合能力笔记和法规与政策', '综合能力笔记 法规与政策'],
])('%s', (title, subjects) =>
  expect(subjectsIn(title, ['法规与政策重点', '综合能力笔记']).join(' ')).toBe(subjects),
);
