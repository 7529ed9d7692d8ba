// @vitest-environment node
import { expect, test } from 'vitest';
import { stripHtmlForPreview } from './preview-text';
import { passagesOf, stripHtml } from './question-text';
import {
  calledIn,
  isEssayQuestionItem,
  judgeAnswer,
  questionMeta,
  restoreAnswersFromRecords,
  toggleLabel,
  typeTag,
} from './questions';

test.each([
  ['single_choice', ' b ', 'B', 'correct'],
  ['single_choice', 'B', 'A', 'wrong'],
  ['single_choice', '', 'A', 'wrong'],
  ['case_study', 'A', 'a', 'correct'],
  ['multiple_choice', 'A，C', 'C,A', 'correct'],
  ['multiple_choice', 'A、B', 'A,B', 'correct'],
  ['multiple_choice', 'a; B / a', 'A,B', 'correct'],
  ['multiple_choice', 'AB', 'A,B', 'wrong'],
  ['multiple_choice', 'A,B,C', 'A,B', 'wrong'],
  ['multiple_choice', 'A,B', '', undefined],
])('%s with the answer "%s": "%s" is %s', (question_type, answer, chosen, verdict) => {
  expect(judgeAnswer({ question_type, answer }, chosen)).toBe(verdict);
});

test('free text is judged by the learner alone', () => {
  const item = { question_type: 'Fill_Blank', answer: '秦始皇' };
  expect(judgeAnswer(item, '秦始皇', false)).toBe('wrong');
  expect(judgeAnswer(item, '嬴政', true)).toBe('correct');
  expect(judgeAnswer(item, '秦始皇')).toBeUndefined();
  expect(judgeAnswer(item, '  ', true)).toBeUndefined();
  const power = { question_type: 'fill_blank', answer: '<p>2<sup>10</sup></p>' };
  expect(['2^10', '210'].map((typed) => judgeAnswer(power, typed, null, true))).toEqual(['correct', 'wrong']);
  const cost = { question_type: 'fill_blank', answer: '管理费用' };
  expect(judgeAnswer(cost, '计入当期管理费用', null, true), 'only its learner can tell').toBeUndefined();
  expect(
    ['essay', 'short_answer', 'coding'].map((question_type) => isEssayQuestionItem({ question_type })),
  ).toEqual([true, true, false]);
});

test('ticks make one text in the order of the labels', () => {
  const ticked = ['c', 'A ', 'B', 'A'].reduce(toggleLabel, '');
  expect(ticked).toBe('B,C');
});

test('a round comes back by place', () => {
  const records = [
    { question_index: 1, selected_answer: ' Ohm 定律 ', is_correct: false },
    { question_index: 7, selected_answer: null, is_correct: true },
    { question_index: -1, selected_answer: 'A', is_correct: true },
    { question_index: 2, selected_answer: '欧姆', is_correct: null, is_draft: true },
    { question_index: 3, selected_answer: '欧姆定律', is_correct: null },
  ];
  expect(restoreAnswersFromRecords(records)).toEqual({
    selectedAnswers: { 1: 'Ohm 定律', 2: '欧姆', 3: '欧姆定律', 7: '' },
    questionResults: { 1: 'wrong', 7: 'correct' },
    revealed: { 2: false, 3: true },
  });
});

test('unknown keys show themselves, missing ones nothing', () => {
  expect(questionMeta({ question_type: 'single_choice', difficulty: 'hard' })).toBe('单选 · 困难');
  expect(questionMeta({ question_type: 'essay' })).toBe('essay');
  const options = [{ label: 'A' }, { label: 'B' }];
  expect([typeTag({ question_type: 'true_false', options }), typeTag({ question_type: 'coding' })]).toEqual([
    '单选题',
    '题目',
  ]);
});

test('where several questions ask in the same words, a list tells them apart by their options', () => {
  const asking = (question: string, ...texts: string[]) => ({
    question,
    options: texts.map((text, place) => ({ label: 'AB'[place] ?? '', text })),
  });
  const list = [
    asking('<p>正确的有</p>', '甲', '乙'),
    asking('正确的有', '丙'),
    asking('最长的河是', '长江'),
  ];
  expect(list.map(calledIn(list))).toEqual(['正确的有 A 甲 B 乙', '正确的有 A 丙', '最长的河是']);
});

test('HTML becomes one line of text, entities last', () => {
  expect(stripHtmlForPreview('<p>甲</p>\n<DIV class="x">乙<br/>丙</DIV><b>丁</b>')).toBe('甲 乙 丙 丁');
  expect(stripHtmlForPreview('&amp;lt;&nbsp;&lt;p&gt;<img src="a">')).toBe('< <p>');
  expect(stripHtmlForPreview('<p>月球是（　　）。</p>')).toBe('月球是（　　）。');
  expect(stripHtmlForPreview(null)).toBe('');
});

test('the text of a question keeps its lines, its code and the places of its pictures', () => {
  expect(stripHtml('<p>甲\n<b>乙</b></p>\n<p>丙<img\nsrc="a"><br>丁</p>')).toBe('甲 乙\n丙\n丁');
  const code = 'if n &lt; 2:<br>&nbsp;&nbsp;return 2<sup>31</sup><pre>for:\n    x = y\n</pre>';
  expect(stripHtml(code)).toBe('if n < 2:\n  return 2³¹\nfor:\n    x = y');
  expect(stripHtml('<table><tr><td>学号</td><td></td><td>成绩</td></tr></table><ol><li>一<li>二</ol>')).toBe(
    '学号 |  | 成绩\n1. 一\n2. 二',
  );
  const picture = { uri: 'https://a.cn/b.png', alt: '' };
  expect(passagesOf('<p>当<br>时<img src="https://a.cn/b.png"> 求</p>')).toEqual(['当\n时', picture, '求']);
});
