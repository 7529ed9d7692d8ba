/*
 * Pins down the rules of a round as plain values: answering, moving, hiding cards, what is read
 * aloud and which notes stand on which side. Each test starts from a small round and folds answers
 * over it, so no clock, server or screen is involved.
 */
import { expect, test } from 'vitest';
import type { Flashcard } from '@/lib/api/study-items';
import {
  type AnswerResult,
  answerCard,
  answerRecords,
  beginRound,
  countAnswers,
  leaveOut,
  moveTo,
  spokenText,
  unknownCards,
} from './round';
import { DEFAULT_SETTINGS, notesOf } from './settings';

const card = (id: number): Flashcard => ({ id, front: `问${id}`, back: `答${id}` });
const round = (...ids: number[]) => beginRound(ids.map(card), 0);
/**
 * Each answer also moves on, so three results fill the places 0 to 2 and leave the learner at 3.
 */
const answers = (results: AnswerResult[], from = round(10, 11, 12, 13)) => results.reduce(answerCard, from);

test('a card that is answered again counts once, as it was answered last', () => {
  const first = answers(['unknown', 'known', 'unknown']);
  // The new answer to card 10 replaces its "unknown" and moves to the end, hence the order 11, 12,
  // 10.
  const again = answerCard(moveTo(first, 0), 'known');
  expect(countAnswers(again)).toEqual({ knownCount: 2, unknownCount: 1 });
  expect(unknownCards(again)).toEqual([card(12)]);
  expect(answerRecords(again).map(({ flashcard_id, result }) => [flashcard_id, result])).toEqual([
    [11, 'known'],
    [12, 'unknown'],
    [10, 'known'],
  ]);
});

test('the last card ends the round, whatever was left open, and nothing is answered after it', () => {
  // Only the last of four places is answered, and that alone completes the round.
  const done = answerCard(moveTo(answers([]), 3), 'skip');
  expect([done.completed, done.answers.size]).toEqual([true, 1]);
  // `toBe` asks for the very same object: a refused step makes no new round.
  expect(answerCard(done, 'known')).toBe(done);
  expect(moveTo(done, 4)).toBe(done);
});

test('a card that is hidden leaves the round, and the answers stay with their cards', () => {
  // The places 0, 2 and 3 become 0, 1 and 2, so the answer to card 12 moves from 2 to 1.
  const left = leaveOut(answers(['known', 'unknown', 'unknown']), ({ id }) => id === 11);
  expect(answerRecords(left).map(({ flashcard_id, card_index }) => [flashcard_id, card_index])).toEqual([
    [10, 0],
    [12, 1],
  ]);
  expect(left.cards[left.currentIndex]).toEqual(card(13));
  // Nothing follows the hidden last card, so the learner falls back to the new last place.
  expect(leaveOut(left, ({ id }) => id === 13).currentIndex).toBe(1);
});

test.each([
  [' 问 ', ' 答 ', '问。答案：答'],
  ['问', ' ', '问'],
  ['', '', ''],
])('%j and %j are read as %j', (front, back, text) => {
  expect(spokenText({ front, back })).toBe(text);
});

test.each([
  [{}, [], ['提示：想', '解析：因为']],
  [{ showHintOnFront: true }, ['提示：想'], ['解析：因为']],
  [{ showHintOnBack: false, showExplanationOnBack: false }, [], []],
])('with %j a hint is on one side only', (settings, front, back) => {
  const full = { ...card(1), hint: ' 想 ', explanation: '因为' };
  expect(notesOf(full, { ...DEFAULT_SETTINGS, ...settings })).toEqual({ front, back });
  expect(notesOf({ ...card(1), hint: ' ' }, { ...DEFAULT_SETTINGS, ...settings })).toEqual({
    front: [],
    back: [],
  });
});
