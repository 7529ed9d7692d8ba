/*
 * Drives the wait for a task's content with scripted answers on fake timers, and looks at how it
 * stands after a given time. The last test lets the task store follow the same task, to see that
 * the two together give no double notice.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { type GenerateTask, generationApi } from '@/lib/api/generation';
import { taskNews } from './news';
import { generateTasksStore } from './tasks';
import { pollUntilContentId } from './wait-for-content';

const task = (more: Partial<GenerateTask>): GenerateTask => ({
  task_id: 'a',
  task_type: 'qa_explain',
  status: 'running',
  ...more,
});
const ask = vi.spyOn(generationApi, 'getGenerateTaskStatus');

/** Waits while the server gives these answers, one every two seconds and the last for ever. */
async function waitFor(answers: (Partial<GenerateTask> | 'lost')[], ms: number) {
  // Answers are used up one by one until a single one is left, which is then given to every
  // further call.
  ask.mockImplementation(async () => {
    const answer = answers.length > 1 ? answers.shift() : answers[0];
    if (!answer || answer === 'lost') throw new Error('网络连接错误');
    return task(answer);
  });
  const told: string[] = [];
  // Stays so while the promise is open, so a test can tell a wait that goes on from one that
  // ended.
  let end: unknown = 'waiting';
  pollUntilContentId('a', (text) => told.push(text)).then(
    (id) => (end = id),
    (error) => (end = error.message),
  );
  await vi.advanceTimersByTimeAsync(ms);
  return { end, told };
}

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

const fourLost = ['lost', 'lost', 'lost', 'lost'] as const;
// The first read comes at 0, then one every 2000 ms. At 600000 the limit is reached but not
// passed, so the timeout comes with the read at 602000. The fifth loss in a row falls at 8000; a
// good answer after four starts the count again.
test.each<[string, Parameters<typeof waitFor>, unknown]>([
  ['the content is there', [[{}, { status: 'completed', content_id: 7 }], 2000], 7],
  ['it fails', [[{ status: 'failed', error: '没有文字' }], 0], '没有文字'],
  ['it is cancelled', [[{ status: 'cancelled' }], 0], '生成失败'],
  ['nothing came of it yet', [[{ status: 'completed' }], 600_000], 'waiting'],
  ['nothing comes of it', [[{ status: 'completed' }], 602_000], '生成超时，请到「生成记录」里查看结果'],
  ['the line comes back', [[...fourLost, {}, ...fourLost, {}], 60_000], 'waiting'],
  ['the line is lost', [[...fourLost, 'lost'], 8000], '网络连接错误'],
])('a wait in which %s', async (_, [answers, ms], end) => {
  expect((await waitFor(answers, ms)).end).toBe(end);
});

test('what is waited for tells its progress, and is not announced as well', async () => {
  const list = vi.spyOn(generationApi, 'listGenerateTasks').mockResolvedValue({ tasks: [] });
  // Only the first list has the task. At its next poll, after 3 seconds, the store misses it
  // there, asks by id and reads the end, which must not become news.
  list.mockResolvedValueOnce({ tasks: [task({})] });
  await generateTasksStore.poll();
  const answers = [{ progress_text: '正在读题...' }, { status: 'completed', content_id: 7 }] as const;
  const { end, told } = await waitFor([...answers], 60_000);
  expect([end, told, taskNews.get()]).toEqual([7, ['正在读题...'], []]);
  expect(generateTasksStore.get()).toMatchObject([{ status: 'completed' }]);
});
