// @vitest-environment node
import { expect, test } from 'vitest';
import { withMarkedElements, withMarkedRuns } from './emphasis';

const LOOKS: Record<string, string> = {
  red: '<w:color w:val="FF0000"/>',
  blue: '<w:color w:val="0070C0"/>',
  dark: '<w:color w:val="1F2329"/>',
  underlined: '<w:u w:val="single"/>',
};
/** Paragraphs of a document, with a look for each part: "《|呐喊[red]|》". */
const documentOf = (lines: string[]) =>
  ['测试题', ...lines]
    .map((line) => {
      const runs = Array.from(
        line.matchAll(/([^[\]|]+)(?:\[(\w+)\])?/g),
        ([, words, look = '']) =>
          `<w:r><w:rPr>${LOOKS[look] ?? ''}</w:rPr><w:t xml:space="preserve">${words}</w:t></w:r>`,
      );
      return `<w:p>${runs.join('')}</w:p>`;
    })
    .join('\n');

const worn = (look: string, ...lines: string[]) => lines.map((line) => `${line}[${look}]`);
const OTHERS = ['A. 老舍', 'C. 巴金', 'D. 茅盾'];

test.each([
  ['a right option in red', [...OTHERS, 'B. 鲁[red]迅[red]'], '**B. 鲁迅**'],
  [
    'the same among others that are all but black',
    [...worn('dark', ...OTHERS), 'B. 鲁迅[red]'],
    '**B. 鲁迅**',
  ],
  [
    'a colour for each kind of line',
    [...worn('blue', ...OTHERS, 'B. 鲁迅'), ...worn('red', '答案：B', '答案：D')],
    '',
  ],
  [
    'gaps with and without their words',
    ['1. 首都是|北京[underlined]。', '2. 江南在|   [underlined]以南。'],
    '**北京** ____',
  ],
])('in a document with %s, what stands out is marked', (_, lines, marked) => {
  const text = withMarkedRuns(documentOf(lines)).replace(/<[^<>]*>/g, '');
  expect(text.match(/\*\*.*?\*\*|_+/g)?.join(' ') ?? '').toBe(marked);
});

test('a page that is all bold marks only what has another colour', () => {
  const options = OTHERS.map((option) => `<p><b>${option}</b></p>`).join('');
  expect(withMarkedElements(`${options}<p><b><font color="red">B. 鲁迅</font></b></p><p>答案`)).toBe(
    `${options}<p><b><font color="red">**B. 鲁迅**</font></b></p><p>答案`,
  );
});
