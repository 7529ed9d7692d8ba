import { expect, test } from 'vitest';
import { layOut, type SharePosterPayload, wrapText } from './poster';

const titleLines = (title: string) => wrapText(title, 36, 678, 3).map((line) => [...line].length);

test.each([
  ['考'.repeat(19), [19]],
  ['考'.repeat(20), [19, 1]],
  ['考'.repeat(50), [19, 19, 12]],
  ['考'.repeat(57), [19, 19, 19]],
  ['考'.repeat(60), [19, 19, 19]],
  ['a'.repeat(35), [34, 1]],
  [`${'a'.repeat(34)}²b`, [35, 1]],
  ['，'.repeat(40), [20, 20]],
  ['', []],
])('the title %s', (title, lengths) => expect(titleLines(title)).toEqual(lengths));

test('what is cut ends in an ellipsis and breaks no letter', () => {
  expect(wrapText('𠮷'.repeat(60), 36, 678, 3)[2]).toBe(`${'𠮷'.repeat(18)}…`);
  expect(wrapText('考'.repeat(57), 36, 678, 3)[2]).toBe('考'.repeat(19));
});

const payload: SharePosterPayload = { kind: 'bank', targetId: 1, title: '题库' };
const linesOf = (more: Partial<SharePosterPayload>) => layOut({ ...payload, ...more }).texts;

test('every part of a full poster has its place', () => {
  const texts = linesOf({
    title: '考'.repeat(60),
    meta: '12 题',
    authorName: '林知行',
    description: '研'.repeat(200),
    items: ['一', '', '三'.repeat(30), '四'.repeat(28), '五'].map((title) => ({ title, hint: '' })),
  });
  const rows = texts.filter(({ x }) => x === 74);
  expect(texts.filter(({ x }) => x === 36).map(({ y }) => y)).toEqual([
    194, 244, 294, 344, 380, 422, 454, 486, 518, 562,
  ]);
  expect(rows.map(({ y }) => y)).toEqual([600, 644, 688, 732]);
  expect(rows.map(({ text }) => text)).toEqual(['一', '未命名', `${'三'.repeat(27)}…`, '四'.repeat(28)]);
});

test.each([
  [{}, '扫码 / 长按识别 · 开始练习'],
  [{ kind: 'unheard-of' }, '扫码 / 长按识别 · 开始学习'],
  [{ cta: '来看看' }, '来看看'],
])('the poster of %o asks: %s', (more, words) => expect(linesOf(more).at(-1)?.text).toBe(words));
