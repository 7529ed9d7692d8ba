import { expect, test } from 'vitest';
import { charactersOf, pageOf, pagesInTitle, previewOf, refusalOf, slideCountFor } from './options';

const range = (start: string, end: string) => ({ start: pageOf(start), end: pageOf(end) });

test.each([
  ['', '', null, ''],
  ['12', '', null, '（第 12 页起）'],
  ['', ' 7', null, '（至第 7 页）'],
  ['5', '10', null, '（第 5–10 页）'],
  ['0', '3', '起始页码须为正整数', ''],
  ['x', '', '起始页码须为正整数', ''],
  ['1', '-2', '结束页码须为正整数', ''],
  ['5', '3', '起始页码不能大于结束页码', ''],
  ['5', '12', '结束页码不能超过总页数 10', ''],
])('pages %j to %j of ten', (start, end, refusal, inTitle) => {
  const pages = range(start, end);
  expect(refusalOf(pages, 10)).toBe(refusal);
  if (!refusal) expect(pagesInTitle({ page_start: pages.start, page_end: pages.end })).toBe(inTitle);
});

test('the chosen pages can be looked at, the first sixty of them', () => {
  const images = Array.from({ length: 80 }, (_, place) => `page-${place + 1}`);
  const whole = previewOf(range('1', '80'), images);
  expect([whole.caption, whole.pages.length]).toEqual(['页面预览（第 1–80 页，仅显示前 60 页）', 60]);
  expect(previewOf(range('5', '3'), images)).toEqual({
    caption: '页面预览（第 5 页）',
    pages: [{ uri: 'page-5', pageNum: 5 }],
  });
  expect(previewOf(range('90', ''), images)).toEqual({ caption: '页面预览（第 90 页）', pages: [] });
  expect(previewOf(range('', '3'), images)).toEqual({ caption: '页面预览', pages: [] });
});

test('longer texts are given more slides', () => {
  expect([-1, 599.9, 600, 4499, 4500, Number.NaN].map(slideCountFor)).toEqual([6, 6, 7, 9, 10, 10]);
  expect([
    charactersOf(range('1', '4')),
    charactersOf(range('2', '')),
    charactersOf({}),
    charactersOf({}, 500),
  ]).toEqual([3000, 800, 2800, 500]);
});
