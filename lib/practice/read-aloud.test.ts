import { beforeEach, expect, test, vi } from 'vitest';
import type { QuestionBankItem } from '@/lib/api/question-banks';
import { speech } from '@/lib/platform/speech';
import { createReader, spokenParts } from './read-aloud';

const question = (more: Partial<QuestionBankItem>): QuestionBankItem => ({
  id: 1,
  bank_id: 7,
  question_type: 'single_choice',
  question: '<p>水的<b>化学式</b>是</p>',
  options: [
    { label: 'A', text: 'H2O' },
    { label: 'b ', text: 'CO2' },
  ],
  answer: 'B',
  ...more,
});
const texts = (more: Partial<QuestionBankItem>, correctOnly: boolean) =>
  spokenParts(question(more), correctOnly).map(({ text, highlight }) => [highlight.phase, text]);

test('a question is read as text, with all options or only with what is right', () => {
  const stem = ['stem', '水的化学式是'];
  const answer = { options: null, answer: '<p>H<sub>2</sub>O</p>' };
  expect(texts({}, false)).toEqual([stem, ['options', '选项：A，H2O。b ，CO2']]);
  expect(texts({}, true)).toEqual([stem, ['correctOption', '本题应该选 b。CO2']]);
  expect(texts({ answer: 'A,B' }, true)).toEqual([stem, ['options', '本题参考答案：A,B']]);
  expect(texts({ ...answer }, false)).toEqual([['stem', '水的化学式是。参考答案：H2O']]);
  expect(texts({ ...answer, question_type: 'essay' }, true)).toEqual([
    stem,
    ['essayAnswer', '本题参考答案：H2O'],
  ]);
  expect(texts({ question: ' ', options: [], answer: '' }, false)).toEqual([]);
});

let speaking: { text: string; start: () => void; end: (isRead: boolean) => void } | undefined;
beforeEach(() => {
  speaking = undefined;
  vi.spyOn(speech, 'stop').mockImplementation(async () => speaking?.end(false));
  vi.spyOn(speech, 'say').mockImplementation(
    (text, { onStart = () => {} } = {}) =>
      new Promise((end) => {
        speaking = { text, start: onStart, end };
      }),
  );
});
const turn = () => new Promise((resolve) => setTimeout(resolve));

test('a reading that was stopped says nothing more, whatever it still reports', async () => {
  const onRead = vi.fn();
  const reader = createReader(onRead);
  reader.read(question({}), false);
  await turn();
  const old = speaking;
  old?.start();
  expect(reader.state.get()).toEqual({ listenPlaybackState: 'playing', speechHighlight: { phase: 'stem' } });
  reader.read(question({ question: '第二题' }), false);
  await turn();
  old?.start();
  expect([reader.state.get().listenPlaybackState, speaking?.text]).toEqual(['idle', '第二题']);
  speaking?.end(true);
  await turn();
  speaking?.start();
  expect(reader.state.get().speechHighlight.phase).toBe('options');
  expect(onRead).not.toHaveBeenCalled();
  speaking?.end(true);
  await turn();
  expect([reader.state.get().listenPlaybackState, onRead.mock.calls.length]).toEqual(['idle', 1]);
});

test('a pause stays one until the question is read again', async () => {
  const onRead = vi.fn();
  const reader = createReader(onRead);
  reader.read(question({}), false);
  await turn();
  speaking?.start();
  reader.stop(true);
  await turn();
  expect([reader.state.get().listenPlaybackState, onRead.mock.calls.length]).toEqual(['paused', 0]);
});
