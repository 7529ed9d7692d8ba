/*
 * Pins down what the parser makes of sound, partly broken and unreadable JSON. Texts come out
 * trimmed, entries without a question text are dropped, and unusable input gives an empty list
 * instead of an error.
 */
import { expect, test } from 'vitest';
import { parseQuestionStudyContent } from './question-study';

test.each([
  ['{"questions":[{"question":" 力 "}]}', [{ question: '力', hint: '', keyPoints: [] }]],
  [
    '[{"question":"甲","hint":" 想 ","key_points":[" 一 ","",2]},{"question":3},null,{"question":"乙","key_points":null,"keyPoints":["二"]}]',
    [
      { question: '甲', hint: '想', keyPoints: ['一'] },
      { question: '乙', hint: '', keyPoints: ['二'] },
    ],
  ],
  ['null', []],
  ['{"questions":{}}', []],
  ['[', []],
  [undefined, []],
])('%s gives its questions', (text, questions) => {
  expect(parseQuestionStudyContent(text)).toEqual(questions);
});
