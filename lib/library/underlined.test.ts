import { expect, test } from 'vitest';
import { withMarkedTitles } from './underlined';

test('titles that are underlined have the marks of Markdown, by their kinds of lines', () => {
  const text =
    'R U L E S  O F  C H E S S\n=========================\n\nTwo play.\n\nMOVES\n-----\nOne step.\n\n结束\n----\n将死。';
  expect(withMarkedTitles(text)).toBe(
    '# RULES OF CHESS\n\nTwo play.\n\n## MOVES\nOne step.\n\n## 结束\n将死。',
  );
  expect(withMarkedTitles('*****\n细胞膜\n*****\n膜')).toBe('# 细胞膜\n膜');
});

test.each([
  ['a rule between paragraphs', '细胞膜控制物质进出细胞。\n---\n线粒体产生能量。\n---\n核糖体'],
  [
    'the head of a table',
    'Name     Age\n------------\nAnn      12\n\nName     Age\n------------\nTom      9',
  ],
  ['a sum', '12\n+3\n---\n15\n\n7\n---\n7'],
  ['a title in an example', '文件写成这样：\n\nREADME\n------\n内容'],
  ['a program', '```\nMOVES\n-----\n\nMOVES\n-----\n```'],
])('%s is no title', (_, text) => expect(withMarkedTitles(text)).toBe(text));
