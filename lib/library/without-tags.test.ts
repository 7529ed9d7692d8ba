/*
 * Checks `withoutTags` on two dense samples: one of tags, links, comments and code, one of
 * definition lists.
 */
import { expect, test } from 'vitest';
import { withoutTags } from './without-tags';

test('a Markdown text loses the tags that it holds for its looks, and no other signs', () => {
  const text =
    '<h1 align="center">集合 2<sup>31</sup></h1>\n<div>\n\n若 a<b 且 c>d，List<String> 用<br>`<div>`。<!-- 旧：`a` > b\n-->\n```\n<!-- p -->\n```\n[![图](a.png)](b)## 并集[⬆](#集合)\n见[交集](#交集)、[`f`](#f)与`[x](y)` <!-- 完';
  expect(withoutTags(text)).toBe(
    '# 集合 2³¹\n\n若 a<b 且 c>d，List<String> 用 `<div>`。\n```\n<!-- p -->\n```\n## 并集\n见交集、`f`与`[x](y)` <!-- 完',
  );
});

test('terms head their explanations', () => {
  const list =
    '<dl>\n  <dt><b>借</b>：</dt>\n  <dt>贷</dt>\n  <dd>记账符号。</dd>\n<dt>\n<h3>账户</h3></dt><dd>分类。</dd></dl>';
  // `借：` loses its colon before it is joined; `账户` already has a rank from its `h3`, so it gets no
  // bold.
  expect(withoutTags(list).trim()).toBe('**借 / 贷**\n记账符号。\n\n### 账户\n分类。');
});
