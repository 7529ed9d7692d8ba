/*
 * Follows a round of sentences with gaps from typing to judging, and on to picking it up again on
 * another device. The first tables check the comparison of answers that judgeTyped relies on. The
 * later tests pass each round on to the next call, since the functions return a new round and
 * leave the old one as it was.
 */
import { expect, test } from 'vitest';
import type { ClozeItem } from '@/lib/api/study-items';
import type { LastCloze } from '@/lib/api/study-records';
import { isRightAnswer } from './answers';
import {
  acceptTyped,
  beginCloze,
  type ClozeRound,
  clozeFrom,
  countRecords,
  goOn,
  judgeTyped,
  keptOf,
} from './cloze';
import { furthest } from './left-cloze';

/**
 * With two answers and no sentence, nothing tells that their order is free, so "上海,北京" is refused.
 */
const cities = ['北京', '上海'];
// Blanks between figures become commas, and only groups of three are joined: "1 895" turns into
// 1895, but "18 95" stays "18,95". An answer of nothing but punctuation is compared as it stands,
// or "？" would equal "。".
test.each<[string, ClozeItem['answers'], boolean]>([
  ['北京,上海', cities, true],
  [' 北 京 ,\n上海 ', cities, true],
  ['上海,北京', cities, false],
  ['北京，上海', cities, true],
  ['北京,上海', ['北京，上海'], true],
  ['自西向东。', ['自西向东'], true],
  ['1895，2亿', ['1895 2亿'], true],
  ['线粒体、叶绿体', ['线粒体 叶绿体'], true],
  ['线粒体/叶绿体', ['“线粒体”；（叶绿体）'], true],
  ['30000元', ['30,000元'], true],
  ['？', ['？'], true],
  ['北京', cities, false],
  ['NEW  york', ['New York'], true],
  ['3', [3], true],
  ['1,000', ['1,000'], true],
  ['40-60', ['40～60'], true],
  ['40—60', ['40~60'], true],
  ['（ＡＣＥＩ）', ['(ACEI)'], true],
  ['O(n^2)', ['O(n²)'], true],
  ['o(n2)', ['O(n²)'], true],
  ['102', ['10²'], false],
  ['4060', ['40～60'], false],
  ['18 95', ['1 895'], false],
  ['314', ['3.14'], false],
  ['5', ['-5'], false],
  ['(0,1]', ['[0,1]'], false],
  ['a=b', ['a!=b'], false],
  ['？', ['。'], false],
  ['什么', [], false],
  ['碱性', ['呈碱性'], true],
  ['酸性', ['呈碱性'], false],
  ['氧气的密度', ['氧气密度'], true],
  ['1840', ['1840年'], true],
  ['221', ['前221年'], false],
  ['12', ['十二'], true],
  ['12', ['二十'], false],
  ['我', ['我的'], false],
  ['不溶于水', ['溶于水'], false],
])('%j answers %j: %s', (typed, answers, expected) => {
  expect(isRightAnswer(typed, answers)).toBe(expected);
});

test.each([
  ['206块', '206', true],
  ['共有206', '206', true],
  ['206根', '206', false],
  ['1206块', '206', false],
])('in “成人共有＿＿＿＿块骨头” %s answers %s: %s', (typed, answer, expected) => {
  // 共有 ends the words before the gap, so it may be repeated; 根 doesn't begin those after it, and
  // the 1 of 1206 stands nowhere before it.
  expect(isRightAnswer(typed, [answer], '成人共有＿＿＿＿块骨头')).toBe(expected);
});

test('each sentence is judged once, as it was typed, and the last one ends the round', () => {
  const items = [
    { id: 4, answers: ['水'] },
    { id: 9, answers: ['火', 7] },
  ];
  let round = judgeTyped({ ...beginCloze(items, 0), typed: ' \n' });
  expect(round.records).toEqual([]);
  // The second call changes nothing, because this place has its record already.
  round = judgeTyped(judgeTyped({ ...round, typed: ' 水 ' }));
  round = judgeTyped({ ...goOn(round), typed: '火、8' });
  expect(round.records).toEqual([
    {
      question_id: 4,
      is_correct: true,
      selected_answer: '"水"',
      correct_answer: '["水"]',
      question_type: 'cloze',
      question_index: 0,
    },
    {
      question_id: 9,
      is_correct: false,
      selected_answer: '"火、8"',
      correct_answer: '["火",7]',
      question_type: 'cloze',
      question_index: 1,
    },
  ]);
  expect(countRecords(round)).toEqual({ right: 1, wrong: 1 });
  // Only the record at the round's present place is turned to right, so this must happen before
  // goOn.
  expect(countRecords(acceptTyped(round)), 'it says the same in other words').toEqual({ right: 2, wrong: 0 });
  expect([round.isFinished, goOn(round).isFinished]).toEqual([false, true]);
});

test('a round goes on from where its learner was last, on whichever device', () => {
  const items = ['水', '火', '土'].map((answer, id) => ({ id, answers: [answer] }));
  const filled = (round: ClozeRound) => goOn(judgeTyped({ ...round, typed: '水' }));
  const one = { ...filled(beginCloze(items, 0)), name: '1-0.5' };
  const two = filled(one);
  // A round that is reported as completed carries no records here, so its end must be told by the
  // flag.
  const told = ({ name, records }: ClozeRound, is_completed = false) => ({
    session_id: `${name} 7`,
    answer_records: is_completed ? [] : records,
    duration_seconds: 9,
    is_completed,
    created_at: new Date().toISOString(),
  });
  const placeAfter = (kept: ClozeRound | null, last: LastCloze | null) =>
    clozeFrom(furthest(kept && keptOf(kept), last), items)?.place;
  expect(placeAfter(null, told(two)), 'a device that knows nothing of it').toBe(2);
  // Three records for three sentences are still accepted, and the place can't pass the last
  // sentence.
  expect(placeAfter(null, told(goOn(judgeTyped({ ...two, typed: '土' })))), 'all but ended').toBe(2);
  expect(placeAfter(one, told(two))).toBe(2);
  expect(placeAfter(two, told(one)), 'what the server has yet to learn').toBe(2);
  expect(placeAfter(one, null), 'without a connection').toBe(1);
  expect(placeAfter(one, told(two, true)), 'ended elsewhere').toBeUndefined();
  // The names differ, so the end of the one round doesn't end the other.
  expect(placeAfter({ ...one, name: '2-0.5' }, told(two, true)), 'begun anew since').toBe(1);
  // Only the time of the report differs from the first case: one this old isn't gone on with.
  expect(placeAfter(null, { ...told(two), created_at: '2026-01-02T03:04:05Z' })).toBeUndefined();
});
