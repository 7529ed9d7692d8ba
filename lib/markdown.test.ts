/*
 * Pins down how Markdown is split into blocks and runs, how tables turn into lists and where long
 * texts are cut. Blocks and runs are first squeezed into short strings, so that each case fits on
 * a line.
 */
import { expect, test } from 'vitest';
import { inParts, numberOf, parseInline, parseMarkdown, withListedTables } from './markdown';

/**
 * Level 0 is left out: four spaces of indent give `item2`, none give `item`.
 */
const blocks = (source: string) =>
  parseMarkdown(source).map(({ kind, level, text }) => `${kind}${level || ''}:${text}`);
const runs = (text: string) => parseInline(text).map((run) => `${run.kind}:${run.text}`);

test.each([
  ['# 标题', 'heading1:标题'],
  ['###   三级', 'heading3:三级'],
  ['# ', 'heading1:'],
  ['#标题', 'paragraph:#标题'],
  ['#### 四级', 'paragraph:#### 四级'],
  [' # 标题', 'paragraph: # 标题'],
  ['- 一', 'item:一'],
  ['* 一', 'item:一'],
  ['    - 二', 'item2:二'],
  ['- ', 'item:'],
  ['-', 'paragraph:-'],
  ['---', 'paragraph:---'],
  ['1. 一', 'paragraph:1. 一'],
  ['**粗** 字', 'paragraph:**粗** 字'],
  ['字 ```', 'paragraph:字 ```'],
  ['', 'space:'],
])('the line "%s" is %s', (line, block) => {
  expect(blocks(line)).toEqual([block]);
});

// A dot needs a space after it and `、` must not meet a digit, which keeps `1.5` and `1、2` from
// counting as list numbers.
test.each([
  ['1. 一', ['1.', '一', 0]],
  ['  12) 二', ['12)', '二', 1]],
  ['3、三', ['3、', '三', 0]],
  ['1.5 倍', null],
  ['1、2 两题', null],
  ['2026 年', null],
])('the paragraph "%s" has the number %j', (text, parts) => {
  const numbered = numberOf(text);
  expect(numbered && [numbered.number, numbered.rest, numbered.level]).toEqual(parts);
});

test('code keeps its lines as they are, up to the next fence or the end', () => {
  expect(blocks('前\n ```ts\n# a\n  - b\n\n```后\n- c')).toEqual([
    'paragraph:前',
    'code:# a\n  - b\n',
    'item:c',
  ]);
  expect(blocks('```\na\nb')).toEqual(['code:a\nb']);
});

// The leftmost match wins: `**a *b**` is taken as bold first, so the later `*` finds no partner
// and stays plain.
test.each([
  ['字', ['plain:字']],
  ['一**二**三*四*五`六`', ['plain:一', 'bold:二', 'plain:三', 'italic:四', 'plain:五', 'code:六']],
  ['`a*b*c`', ['code:a*b*c']],
  ['*a`b`c*', ['italic:a`b`c']],
  ['**a *b** c*', ['bold:a *b', 'plain: c*']],
  ['没有*关上', ['plain:没有*关上']],
  ['``', ['plain:``']],
])('%s has the parts %j', (text, parts) => {
  expect(runs(text)).toEqual(parts);
});

// Two columns fit on one line each. With three, empty cells are dropped, and a row without a name
// adds to the item above it.
test.each([
  ['| 国家 | 首都 |\n|:--|--:|\n| 法国 | 巴黎 |\n\n后文', '- **法国**：巴黎\n\n后文'],
  [
    '前文\n药 | 用于 | 剂量\n--- | --- | ---\n**青霉素** | a\\|b | \n| | 感染 | 2 g |',
    '前文\n- **青霉素**\n  - 用于：a|b\n  - 用于：感染\n  - 剂量：2 g',
  ],
  ['a | b\nc | d', 'a | b\nc | d'],
  ['```\n|a|b|\n|-|-|\n```', '```\n|a|b|\n|-|-|\n```'],
])('a table is read as a list, and nothing else is: %j', (text, read) => {
  expect(withListedTables(text)).toBe(read);
});

test('a long text is cut at the ends of its lines, never within code, and lines too long by themselves', () => {
  const line = `${'考'.repeat(500)}\n`;
  const code = `\`\`\`\n${line.repeat(9)}\`\`\`\n`;
  const text = `${line.repeat(5)}\n\n${code}${line.repeat(3)}`;
  const parts = inParts(text, true);
  expect(parts.join('\n')).toBe(text);
  // Two lines of 500 pass the 800 that close a part. The third part opens with the fifth line and
  // two empty ones, then must hold all eleven lines of code.
  expect(parts.map((part) => part.split('\n').length)).toEqual([2, 2, 14, 2, 2]);
  // Without Markdown the fences count as ordinary lines, so the same code is cut.
  expect(inParts(code, false)).toHaveLength(5);
  expect(inParts('', true)).toEqual(['']);
  const sentences = inParts(`${'字'.repeat(4000)}。`.repeat(3), true);
  expect(sentences.map((part) => part.length)).toEqual([4001, 4001, 4001]);
  // Pieces are counted in whole characters, not UTF-16 units, so no surrogate pair is split.
  expect(inParts('𠮷'.repeat(6000), false)[0]).toBe('𠮷'.repeat(5000));
});
