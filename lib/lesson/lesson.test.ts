/*
 * Checks the helpers of a lesson on literal data, with no mocks and nothing carried from one test
 * to the next. Items pass through `stepsOf` wherever a helper needs steps, so its keys and
 * fallbacks are exercised too. Several inputs sit right at a limit.
 */
import { expect, test } from 'vitest';
import type { NodeItem } from '@/lib/api/courses';
import { kindChoices } from './kinds';
import { placePopover } from './popover';
import { findSiblings, getItemQuestionProgress, inOrderOf, moveItem, stepsOf } from './steps';
import {
  explainPrompt,
  isRedundantNodeDescription,
  isRedundantPdfDescription,
  stripDuplicateLeadingHeading,
} from './texts';

const item = (fields: Partial<NodeItem>): NodeItem => ({ id: 1, title: '', ...fields });
const progressOf = (fields: Partial<NodeItem>) =>
  stepsOf({ items: [item(fields)] })
    .map(getItemQuestionProgress)
    .join();

test('other lessons stand after a lesson’s own items, and have no id of an item', () => {
  // Item and child share the id 7, so only the prefix in `key` tells them apart.
  const steps = stepsOf({
    items: [item({ id: 7, title: '讲义', sort_order: 5 })],
    children: [{ id: 7, title: '', primary_content_id: 3, primary_item_type: 'quiz' }],
  });
  expect(steps.map(({ key, itemId, lessonId, title }) => [key, itemId, lessonId, title])).toEqual([
    ['item 7', 7, undefined, '讲义'],
    ['lesson 7', undefined, 7, '内容'],
  ]);
});

// What is done is count × percent / 100, rounded: 20 × 35 / 100 = 7. The 3 of “第 3 章” is passed
// over because no counting word follows it, and a count of 0 gives an empty text.
test.each<[string, Partial<NodeItem>]>([
  ['7/20题', { item_type: 'Quiz', description: '共 20 道题', status: 'in_progress', progress_percent: 35 }],
  ['20/20题', { item_type: 'quiz', description: '20道', status: 'completed' }],
  ['0/20题', { item_type: 'cloze', description: '第 3 章，20 个填空', status: 'locked' }],
  ['', { item_type: 'flashcard', description: '0 张卡片' }],
  ['', { item_type: 'text', description: '20 个要点' }],
])('questions done: %s', (words, fields) => {
  expect(progressOf(fields)).toBe(words);
});

test('kinds come in a fixed order, unknown ones last', () => {
  const steps = ['zither', 'quiz', null, 'abacus', 'Text', 'quiz', 'study_outline'].map((item_type) => ({
    item_type,
  }));
  // Kinds without a place of their own are sorted by key, not by label: abacus, other (from null),
  // study_outline, zither.
  expect(kindChoices(steps).map(({ label }) => label)).toEqual([
    '全部 · 7',
    '文本 · 1',
    '测验 · 2',
    'abacus · 1',
    '其他 · 1',
    '知识大纲 · 1',
    'zither · 1',
  ]);
});

test('a step moves, and the others keep their order', () => {
  expect(moveItem(['a', 'b', 'c'], 2, -1)).toEqual(['a', 'c', 'b']);
  expect(moveItem(['a', 'b', 'c'], 0, 1)).toEqual(['b', 'a', 'c']);
});

test('what comes while steps are being moved stands after them, and what has gone is left out', () => {
  const steps = (...ids: number[]) => stepsOf({ items: ids.map((id) => item({ id, sort_order: id })) });
  const inOrder = (before: number[], now: number[]) =>
    inOrderOf(steps(...before), steps(...now)).map(({ itemId }) => itemId);
  expect(inOrder([], [2, 1])).toEqual([1, 2]);
  // Both 5 and 4 are new and get place 3, the length of the old list, so `sort_order` decides and
  // 4 comes first.
  expect(inOrder([3, 1, 2], [1, 3, 5, 4])).toEqual([3, 1, 4, 5]);
});

// A heading goes only if it comes first, has one to three marks with a space after them, and
// contains the title or is contained in it. “——” is stripped to nothing, so it matches no title.
test.each([
  ['# 《正当防卫》\n\n五个条件', '正当防卫', '五个条件'],
  ['\uFEFF\n  \n## 1. 正当防卫的条件\r\n\n五个', '正当防卫', '\n  \n五个'],
  ['# 紧急避险\n\n不得已', '正当防卫', '# 紧急避险\n\n不得已'],
  ['#### 正当防卫\n五个', '正当防卫', '#### 正当防卫\n五个'],
  ['# ——\n五个', '正当防卫', '# ——\n五个'],
  ['#\n正当防卫', '正当防卫', '#\n正当防卫'],
  ['五个\n# 正当防卫', '正当防卫', '五个\n# 正当防卫'],
])('%j in the lesson “%s” reads %j', (text, title, rest) => {
  expect(stripDuplicateLeadingHeading(text, title)).toBe(rest);
});

test.each([
  ['对应 PDF 第 3 – 7 页', isRedundantPdfDescription, true],
  ['对应 PDF 第 3-7 页，附图', isRedundantPdfDescription, false],
  ['b 站分 P：第三集', isRedundantNodeDescription, true],
  ['第二章：力的合成', isRedundantNodeDescription, true],
  [' 力的合成', isRedundantNodeDescription, true],
  ['怎样把两个力画成一个', isRedundantNodeDescription, false],
])('%j says nothing new: %o is %s', (description, isRedundant, told) => {
  expect(isRedundant(description, '力的合成')).toBe(told);
});

test('neighbours are what gives a content, around its first place', () => {
  // The step without a content is skipped, which leaves 0, 2 and 3; content 5 is found at 0,
  // though 3 gives it too.
  const steps = stepsOf({
    items: [5, null, 6, 5].map((content_id, id) => item({ id, content_id, title: `${id}` })),
  });
  const around = (id: number) => Object.values(findSiblings(steps, id)).map((step) => step?.title);
  expect([around(5), around(6), around(7)]).toEqual([[undefined, '2'], ['0', '3'], []]);
});

test('a question about a long passage sends its beginning, in whole characters', () => {
  // Each 𝑭 takes two UTF-16 units, so a cut at 500 units would keep only 250.
  expect(explainPrompt('力', '𝑭'.repeat(501))).toBe(
    `《力》中提到：\n「${'𝑭'.repeat(500)}…」\n\n请帮我讲解一下这段内容。`,
  );
  expect(explainPrompt('', '力')).toMatch(/^原文：\n「力」/);
});

test('the bubble about a passage stays in the window, and points to where it was pressed', () => {
  const window = { width: 390, height: 800 };
  const place = (y: number, height: number, x = 100) =>
    placePopover({ frame: { x: 16, y, width: 358, height }, touch: { x, y: y + height / 2 } }, window);
  // Above is 300 − 62 − 12 = 226. Centring on 100 gives a left edge of −52, which is held at 12,
  // so the caret is at 100 − 12 − 6 = 82.
  expect(place(300, 40)).toEqual({ width: 304, left: 12, top: 226, isAbove: true, caret: 82 });
  // Above would be 55, one short of the least top, so it goes below: 129 + 40 + 12 = 181.
  expect(place(129, 40)).toMatchObject({ top: 181, isAbove: false });
  expect(place(300, 40, 385)).toMatchObject({ left: 74, caret: 280 });
  expect(place(300, 40, -1)).toMatchObject({ left: 43, caret: 146 });
  // Neither side has room, so the touch decides: 600 − 62 − 12 = 526.
  expect(place(100, 1000), 'a passage larger than the window').toMatchObject({ top: 526, isAbove: true });
  expect(
    placePopover(
      { frame: { x: 0, y: 300, width: 300, height: 9 }, touch: { x: 9, y: 9 } },
      { ...window, width: 300 },
    ).width,
  ).toBe(276);
});
