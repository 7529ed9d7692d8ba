// @vitest-environment node
import { readFileSync } from 'node:fs';
import { expect, test } from 'vitest';
import { isRightAnswer } from '@/lib/study/answers';
import { checkedDeck } from '../../library/slides';
import { sent } from '../../sent';
import { makeCloze } from '../questions/gaps';
import { makeQuestionStudy } from '../questions/question-study';
import { makeSlides } from '../slides';

const CHAPTER = readFileSync(new URL('../cell.md', import.meta.url), 'utf8');
const MANUAL = '单击按钮就能打开菜单。配置写在 /etc/hosts 里。安装完成后，进程会自动启动。';
const ENGLISH = 'Hello again and good morning';
const HEADINGS = '# 目录\n## 第一章\n## 第二章';

test('what stands in the gaps makes the sentence whole again, and is judged right', () => {
  const items = makeCloze([CHAPTER], 15);
  expect(items.length).toBeGreaterThan(3);
  for (const { cloze_text, original_text, answers, hint } of items) {
    const filled = answers.reduce((text, answer) => text.replace('＿＿＿＿', answer), cloze_text);
    expect(filled).toBe(original_text);
    expect(isRightAnswer(answers.join(','), answers)).toBe(true);
    for (const answer of answers) expect(hint).not.toContain(answer);
  }
});

test('a chapter gives questions that its own words answer, and hints that don’t', () => {
  const { questions } = makeQuestionStudy([CHAPTER], 6);
  expect(questions.length).toBeGreaterThan(3);
  expect(new Set(questions.map(({ question }) => question)).size).toBe(questions.length);
  for (const { hint, key_points } of questions) {
    expect(key_points.length).toBeGreaterThan(0);
    for (const point of key_points) {
      expect(CHAPTER).toContain(point.replace(/。$/, ''));
      expect(hint).not.toContain(point);
    }
  }
});

test.each([
  [3, 3],
  [5, 5],
  [8, 8],
  [20, 12],
])(
  'of %i slides a deck has the %i that its text fills, and its editor can keep each',
  (slide_count, count) => {
    for (const freestyle of [false, true]) {
      const deck = makeSlides('细胞', [CHAPTER], 1, { slide_count, theme: 'warm-paper', freestyle });
      expect(deck.slides).toHaveLength(count);
      expect(deck.slides[0]?.title).toBe('细胞');
      expect(checkedDeck(sent(deck)).slides).toHaveLength(count);
      expect(deck.slides.some(({ layout }) => layout === 'custom')).toBe(freestyle);
      // What slides have no room for is told.
      expect(deck.slides.some(({ notes }) => notes)).toBe(slide_count < 20);
    }
  },
);

test('markup in a text stays text on a slide of its own layout', () => {
  const text = '标签 <script>alert(1)</script> 是网页中嵌入脚本的写法。浏览器会执行脚本元素里的代码。';
  const wish = { slide_count: 3, theme: 'dark-tech', freestyle: true };
  const pages = makeSlides('<b>网页</b>', [text], 1, wish).slides.map(({ html }) => html);
  expect(pages.join()).toContain('&lt;script&gt;');
  expect(pages.join()).not.toMatch(/<script|<b>网页/);
});

test('a text that says nothing is refused with the reason', () => {
  for (const make of [makeCloze, makeQuestionStudy]) {
    expect(() => make([HEADINGS], 5)).toThrow('这份资料');
    for (const text of [MANUAL, ENGLISH]) expect(() => make([text], 5)).toThrow('没找到有把握');
  }
  const wish = { slide_count: 8, theme: '', freestyle: false };
  expect(() => makeSlides('空', [HEADINGS], 1, wish)).toThrow('完整句子');
});
