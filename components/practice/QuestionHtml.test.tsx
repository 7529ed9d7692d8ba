/*
 * Pins down how question HTML is read and drawn: white space and entities, empty input, foreign
 * markup, pictures and reading size. Most tests draw QuestionHtml and look at the resulting DOM,
 * while the one on pictures checks the blocks of readQuestionHtml directly.
 */
import { fireEvent, render, screen } from '@testing-library/react';
import { expect, test, vi } from 'vitest';
import { openWebPage } from '@/lib/navigation';
import { PracticeLookProvider } from '@/lib/practice/look';
import { readQuestionHtml } from '@/lib/practice/question-html';
import { QuestionHtml } from './QuestionHtml';

// Without a factory, vitest replaces the module's functions with mocks, so a click on a link is
// recorded and opens nothing.
vi.mock('@/lib/navigation');

const draw = (html?: string | null) => render(<QuestionHtml html={html} />).container;

test('text without tags and text in tags read as HTML reads them', () => {
  expect(draw('甲&amp;乙 &lt;b&gt;\r\n  丙').textContent).toBe('甲&乙 <b> 丙');
  expect(draw('<p>一<b> 二 </b> 三</p>\n<p>&nbsp;四</p>').textContent).toBe('一 二 三\u00a0四');
  expect(draw('<pre>\n  a:\r\n    b</pre>').textContent).toBe('  a:\n    b');
  // After a br, four spaces stay and a tab counts as four, which keeps the indent of code. A line
  // break in the source with its indent, or a single space, is dropped, so d and e follow c
  // directly.
  expect(draw('if a:<br>    b<br>\tc<br>\n  d<br> e').textContent).toBe('if a:    b    cde');
  // Digits turn into raised or lowered characters of their own; 甲 has none and stays as it is.
  expect(draw('x<sup>2</sup>，H<sub>2</sub>O，2<sup>甲</sup>').textContent).toBe('x²，H₂O，2甲');
  expect(draw('<ol><li>甲<li>乙</ol><ul><li>丙</ul>').textContent).toBe('1.甲2.乙•丙');
});

test('what holds nothing takes no room', () => {
  for (const html of [undefined, null, '', ' \r\n ', '<p> </p>', '<script>alert(1)</script>'])
    expect(draw(html).innerHTML).toBe('');
});

test('foreign HTML runs nothing and opens only pages of the web', () => {
  const page = draw(
    `<style>*{display:none}</style><p onclick="steal()" style="position:fixed">题<iframe src="https://a.cn">框</iframe></p>
     <svg><script>steal()</script></svg><a href="javascript:steal()">假</a><a href=" https://a.cn/?x=1&amp;y=2 ">真</a>`,
  );
  // The text of the iframe goes with it, but that of the javascript link stays as plain text.
  expect(page.textContent).toBe('题假真');
  expect(page.querySelector('a,script,style,iframe,svg,[onclick]')).toBeNull();
  expect(screen.getAllByRole('link')).toHaveLength(1);
  fireEvent.click(screen.getByRole('link'));
  // The address arrives trimmed and with its entity decoded.
  expect(openWebPage).toHaveBeenCalledExactlyOnceWith({ url: 'https://a.cn/?x=1&y=2', name: '真' });
});

test('pictures come from the web, with the sizes that the HTML gives', () => {
  const html = `<img src="file:///etc/passwd">当 <img src="https://a.cn/b.png" alt="图" width="30" height="20px"> 时
    <img src="https://a.cn/c.png" width="50%">`;
  const text = { emphasis: [] };
  // The file picture vanishes, 20px counts as 20, and 50% gives no width.
  expect(readQuestionHtml(html)).toEqual([
    {
      kind: 'line',
      runs: [
        { ...text, text: '当 ' },
        { uri: 'https://a.cn/b.png', alt: '图', width: 30, height: 20 },
        { ...text, text: ' 时 ' },
        { uri: 'https://a.cn/c.png', alt: '' },
      ],
    },
  ]);
});

test('text takes the reading size, and can be marked', () => {
  render(
    <PracticeLookProvider themeMode="eye" fontSizeLevel="xlarge">
      <QuestionHtml html="题干<b>粗</b>" />
    </PracticeLookProvider>,
  );
  // The scale here is 1.16: 15 × 1.16 = 17.4 and 24 × 1.16 = 27.84.
  expect(getComputedStyle(screen.getByText('题干').parentElement as HTMLElement)).toMatchObject({
    fontSize: '17.4px',
    lineHeight: '27.84px',
    color: 'rgba(49, 69, 47, 1.00)',
    userSelect: 'text',
  });
  expect(getComputedStyle(screen.getByText('粗')).fontWeight).toBe('700');
});
