import { expect, test } from 'vitest';
import { withoutTags } from './without-tags';

test('a Markdown text loses the tags that it holds for its looks, and no other signs', () => {
  const text =
    '<h1 align="center">集合 2<sup>31</sup></h1>\n<div>\n\n若 a<b 且 c>d，List<String> 用<br>`<div>`。<!-- 旧：`a` > b\n-->\n```\n<!-- p -->\n```\n[![图](a.png)](b)## 并集[⬆](#集合)\n见[交集](#交集)、[`f`](#f)与`[x](y)` <!-- 完';
  expect(withoutTags(text)).toBe(
    '# 集合 2³¹\n\n若 a<b 且 c>d，List<String> 用 `<div>`。\n```\n<!-- p -->\n```\n## 并集\n见交集、`f`与`[x](y)` <!-- 完',
  );
});
