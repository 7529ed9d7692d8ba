import { expect, test } from 'vitest';
import { markdownText } from './markdown-text';

test('links whose addresses stand elsewhere are words, but not in code or without an address', () => {
  const text =
    '见[主页][x]、[字节序][]、[`f()`][]与[X]。[![图][p]][x]\n\n数组 a[i][j]，`[主页][x]`，注[1]，[甲][乙]\n\n[x]: https://a.cn "题"\n[字节序]: <#b>\n[`f()`]: f.md\n[p]: a/b.png\n[注]: 说明\n```\n[x]: https://a.cn\n```';
  expect(markdownText(text)).toBe(
    '见主页、字节序、`f()`与X。\n\n数组 a[i][j]，`[主页][x]`，注[1]，[甲][乙]\n\n[注]: 说明\n```\n[x]: https://a.cn\n```',
  );
});

test('what a text is called stands above it, and its footnotes are a list', () => {
  const text = '细胞[^1]与[^a]。\n\n[^1]: 生命的单位。';
  expect(markdownText(`---\r\ntitle: "生物"\r\ntags:\r\n  - 高一\r\n---\r\n${text}`)).toBe(
    '# 生物\n\n细胞与[^a]。\n\n- 生命的单位。',
  );
  expect(markdownText('---\n第一节\n---\n')).toBe('# 第一节\n');
});

test('lines are joined before their links and tags go, which made them full', () => {
  const text =
    'Cells are the smallest units of life, and [each](https://a.cn/cells) of them\nVirchow saw came from another cell that had been there before it, which was\nnot what most of the others thought when he began to give his lectures about\nthem in Berlin.';
  expect(markdownText(text)).not.toContain('\n');
});

test('terms head their explanations, and lines that are ended on purpose stay apart', () => {
  const text =
    '借\n: 记账符号。\n\n贷\n\n:   也是。\n:   两者相等。\n\n第一行，从这里开始写，一直写到这一行写满为止，\\\n第二行。';
  expect(markdownText(text)).toBe(
    '**借**\n记账符号。\n\n**贷**\n也是。\n两者相等。\n\n第一行，从这里开始写，一直写到这一行写满为止，\n第二行。',
  );
});
