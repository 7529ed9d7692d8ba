import { beforeEach, expect, test, vi } from 'vitest';
import type { ContentItem } from '@/lib/api/library';
import { libraryApi } from '@/lib/api/library';
import { studyApi } from '@/lib/api/study';
import { setPerson } from '@/lib/person';
import { questions } from '@/lib/platform/questions';
import { baseTitleFromFilename, makeFromMyFile, prepared, underWay } from './from-file';

/** Answers to what was asked for, by the content's id. */
const answers = new Map<unknown, (content: Partial<ContentItem>) => void>();
const answer = async (id: number, more: Partial<ContentItem> = {}) => {
  answers.get(id)?.({ id, title: `讲义 ${id}`, content_format: 'pdf', file_url: 'https://x/a.pdf', ...more });
  await vi.waitFor(() => expect(underWay.get().length).toBeLessThan(answers.size));
};
const waiting = () => prepared.get().map(({ tab, name }) => `${tab} ${name}`);

let person = 0;
beforeEach(() => {
  vi.spyOn(libraryApi, 'getUploadLimitsConfig').mockRejectedValue(new Error('offline'));
  vi.spyOn(studyApi, 'getContent').mockImplementation(
    ({ content_id }) => new Promise((resolve) => answers.set(content_id, resolve as never)),
  );
  setPerson({ id: ++person });
  answers.clear();
  questions.set([]);
});

test('documents are read side by side, and each waits as what it was picked for', async () => {
  makeFromMyFile('flashcard', 1, '');
  makeFromMyFile('flashcard', 2, '');
  makeFromMyFile('upload', 3, '');
  await answer(2);
  expect(underWay.get().map(({ tab }) => tab)).toEqual(['flashcard', 'upload']);
  await answer(3, { title: '' });
  await vi.waitFor(() => expect(waiting()).toEqual(['flashcard 讲义 2', 'upload 未命名资料']));
});

test('what can’t be used is told, and what somebody else has begun is forgotten', async () => {
  makeFromMyFile('upload', 1, '');
  await answer(1, { source_type: 'ai_generate' });
  expect(questions.get()).toMatchObject([{ title: '请选择原始资料' }]);
  makeFromMyFile('flashcard', 2, '');
  setPerson({ id: ++person });
  await answer(2);
  expect([waiting(), questions.get().length, underWay.get()]).toEqual([[], 1, []]);
});

test.each([
  ['高数.上册.pdf', '高数.上册'],
  ['讲义.DOCX', '讲义'],
  ['.env', '.env'],
  ['第 1.2 节', '第 1.2 节'],
  ['2.1', '2.1'],
])('%s is called %s', (name, title) => {
  expect(baseTitleFromFilename(name)).toBe(title);
});
