/*
 * Checks whole conversions, among them headings capped at three levels, numbered lists that become
 * dashes, and text escaped twice, which loses one layer only.
 */
import { expect, test } from 'vitest';
import { htmlToMarkdown } from './html-to-markdown';

test.each([
  ['<h5>题目</h5><p>一段<br/>两行</p>\n\n\n\n', '### 题目\n\n一段\n两行'],
  ['<ol><li>先读</li><li><b>再</b>做</li></ol>', '- 先读\n- **再**做'],
  ['<pre><code>a &lt; b</code></pre>', '```\na < b\n```'],
  [
    '<a class="x" href="https://a.example">原文</a> <img src="x" alt="图一"> <img src=\'y\'>',
    '原文（https://a.example） \n[图片：图一]\n \n[图片]',
  ],
  ['写作 &amp;lt;b&amp;gt;', '写作 &lt;b&gt;'],
  ['', ''],
])('%j reads as %j', (html, markdown) => {
  expect(htmlToMarkdown(html)).toBe(markdown);
});
