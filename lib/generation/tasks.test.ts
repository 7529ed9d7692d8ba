/*
 * Runs the task store on fake timers against a small in-memory server, so that every poll, retry
 * and late answer comes at a known moment. A test changes what the server holds, moves the clock,
 * and then compares the store's list with the news told. The store keeps its state at module
 * level, so each test signs in a new person to begin with nothing known. Answers can be held back,
 * which lets a test put two requests in an order that real timing would seldom give.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { ApiError } from '@/lib/api/error';
import { type GenerateTask, generationApi } from '@/lib/api/generation';
import { setPerson } from '@/lib/person';
import { tracker } from '@/lib/tracking/tracker';
import { heard, taskNews } from './news';
import { generateTasksStore as store } from './tasks';

/**
 * All share one created_at, so the store's sort leaves them in the order in which they were added.
 */
const task = (task_id: string, more: Partial<GenerateTask> = {}): GenerateTask => ({
  task_id,
  task_type: 'quiz',
  status: 'running',
  title: task_id,
  created_at: 1000,
  ...more,
});
/**
 * The store takes a 404 as an answer: the task leaves the list without notice. Other errors make
 * it try again.
 */
const GONE = new ApiError('任务不存在', 404);

/** The server's side: what it holds, and what it is asked. */
const server = { tasks: new Map<string, GenerateTask>(), asked: [] as string[], down: false };
const holds = (...tasks: GenerateTask[]) => {
  for (const one of tasks) server.tasks.set(one.task_id, one);
};
const ends = (id: string, status: GenerateTask['status'], more = {}) =>
  holds({ ...task(id), status, content_id: 7, item_count: 3, ...more });

/**
 * Notes the call before it may fail, so that asked counts failed tries too. The error carries no
 * status, which start() takes for a lost answer and not for a refusal.
 */
async function reach(call: string) {
  server.asked.push(call);
  if (server.down) throw new ApiError('网络请求失败');
}

/**
 * The async form also runs promise callbacks between timers. A poll sets its next timer only after
 * its awaits, so a plain advance would stop after one.
 */
const pass = (ms: number) => vi.advanceTimersByTimeAsync(ms);
/**
 * Lets waiting promises go on without reaching the next poll.
 */
const settled = () => pass(0);
const begin = (id: string) =>
  store.start(async () => {
    holds(task(id));
    return { task_id: id };
  }, task(id));
const shown = () => (store.get() ?? []).map(({ task_id, status }) => `${task_id} ${status}`);
const told = () => taskNews.get().map(({ task_id, status }) => `${task_id} ${status}`);
const be = (id: number | null) => setPerson(id === null ? null : { id });

let person = 0;
beforeEach(() => {
  vi.useFakeTimers();
  vi.spyOn(console, 'error').mockImplementation(() => {});
  Object.assign(server, { tasks: new Map(), asked: [], down: false });
  vi.spyOn(generationApi, 'listGenerateTasks').mockImplementation(async ({ status } = {}) => {
    // Picked before the wait in reach, so a held answer still shows the server as it was when
    // asked. The status is one string, 'pending,running', and includes looks for a part of it.
    const wanted = [...server.tasks.values()].filter((one) => !status || status.includes(one.status));
    await reach(status ? 'running' : 'all');
    return { tasks: wanted };
  });
  vi.spyOn(generationApi, 'getGenerateTaskStatus').mockImplementation(async ({ task: id }) => {
    // Also read before the wait. Tasks are replaced and not changed in place, so this one stays as
    // it was.
    const one = server.tasks.get(String(id));
    await reach(String(id));
    if (!one) throw GONE;
    return one;
  });
  // An id not used before makes the store drop its watch, list and timer.
  be(++person);
});
afterEach(() => {
  be(null);
  vi.useRealTimers();
});

/** The next answer to this call is what the server would say now, and comes when it is let go. */
function hold<Name extends 'listGenerateTasks' | 'getGenerateTaskStatus'>(name: Name) {
  // Taken now, so that the held call still goes through the usual answer. Calls after it aren't
  // held.
  const ask = vi.mocked(generationApi[name]).getMockImplementation() as () => Promise<unknown>;
  let letGo = () => {};
  const free = new Promise<void>((resolve) => {
    letGo = resolve;
  });
  vi.mocked(generationApi[name] as () => Promise<unknown>).mockImplementationOnce(async (...params: []) => {
    const answer = ask(...params);
    // The answer was asked for above and is already settled in content; only its arrival waits for
    // letGo.
    await Promise.all([answer, free]);
    return answer;
  });
  return letGo;
}

test('a task shows at once, is followed to its end, and is told once', async () => {
  const track = vi.spyOn(tracker, 'trackGenerate');
  await begin('a');
  expect(shown()).toEqual(['a running']);
  holds(task('a', { progress_text: '一半' }));
  await pass(3000);
  expect(store.get()?.[0]?.progress_text).toBe('一半');
  ends('a', 'completed');
  // The list of running tasks no longer has it, so the poll asks after it by id and reads the end
  // there.
  await pass(3000);
  expect(shown()).toEqual(['a completed']);
  expect(told()).toEqual(['a completed']);
  expect(track).toHaveBeenCalledWith('quiz', {
    phase: 'complete',
    task_id: 'a',
    item_count: 3,
    content_id: 7,
  });
  // With nothing running no timer is set. Polling every 3 seconds would have asked 20 times in
  // this minute.
  server.asked = [];
  await pass(60_000);
  expect(server.asked).toEqual([]);
});

test('a start whose answer was lost still counts, at once or as soon as the server answers', async () => {
  const startLost = (id: string, isDown: boolean) =>
    store.start(async () => {
      holds(task(id));
      server.down = isDown;
      throw new ApiError('网络请求失败');
    }, task(id));
  // The store polls the whole list at once and knows the task by its type and title, and by its
  // not having been there before.
  expect(await startLost('a', false)).toBe('a');
  await expect(startLost('b', true)).rejects.toThrow('网络请求失败');
  server.down = false;
  // The poll inside start failed too, so one failure doubles the pause: 3000 * 2 = 6000. That poll
  // still asks for the whole list.
  await pass(6000);
  expect(shown().sort()).toEqual(['a running', 'b running']);
});

test('of several, each ends in its own way: a cancelled and a lost one without a word', async () => {
  for (const id of ['a', 'b', 'c', 'd']) await begin(id);
  ends('a', 'completed');
  ends('b', 'failed', { error: '没有文字' });
  ends('c', 'cancelled');
  // From here its status answers 404, so it is missing below, while the cancelled one stays in the
  // list.
  server.tasks.delete('d');
  await pass(3000);
  expect(told()).toEqual(['a completed', 'b failed']);
  expect(shown().sort()).toEqual(['a completed', 'b failed', 'c cancelled']);
  heard(taskNews.get().slice(0, 1));
  expect(told()).toEqual(['b failed']);
});

test('an end that couldn’t be read is read later, more and more patiently', async () => {
  await begin('a');
  ends('a', 'completed');
  server.down = true;
  await pass(3000);
  expect(store.retryMs.get()).toBe(6000);
  // Three more failures, each after its own pause. The fourth in all would give 3000 * 16 = 48000,
  // which is cut to 30000.
  await pass(6000 + 12_000 + 24_000);
  expect(store.retryMs.get()).toBe(30_000);
  expect(shown()).toEqual(['a running']);
  server.down = false;
  await pass(30_000);
  expect(store.retryMs.get()).toBeNull();
  expect(told()).toEqual(['a completed']);

  await begin('b');
  ends('b', 'completed');
  // The list is answered but the task's own status isn't. That counts as a failed poll, and the
  // task stays followed because it is let go only after its end was read.
  vi.mocked(generationApi.getGenerateTaskStatus).mockRejectedValueOnce(new ApiError('请求失败', 500));
  await pass(3000);
  expect(told()).toEqual(['a completed']);
  await pass(6000);
  expect(told()).toEqual(['a completed', 'b completed']);
});

test('out of sight the server is asked less often, and at once on the return', async () => {
  // The app's state follows the page's visibility here: the getter gives the state, and the event
  // makes the store look at it.
  const see = (state: DocumentVisibilityState) => {
    vi.spyOn(document, 'visibilityState', 'get').mockReturnValue(state);
    document.dispatchEvent(new Event('visibilitychange'));
  };
  await begin('a');
  see('hidden');
  // Hiding starts the timer anew with 15 seconds, so the first request comes at 15000 and not at
  // 3000.
  await pass(14_000);
  expect(server.asked).toEqual([]);
  await pass(1000);
  expect(server.asked).toEqual(['running']);
  // A return with a task still running polls straight away; settled moves the clock by nothing.
  see('visible');
  await settled();
  expect(server.asked).toEqual(['running', 'running']);
});

test('a whole list between a task’s end and the next look takes nothing of its notice', async () => {
  await begin('a');
  ends('a', 'completed');
  // The list already calls it completed, but notice is given only after asking for the task
  // itself, which refresh does for each followed task that isn't active in the answer.
  await store.refresh();
  expect(told()).toEqual(['a completed']);
  await Promise.all([store.refresh(), pass(3000), store.poll()]);
  expect(told()).toEqual(['a completed']);
});

test('an answer from before a task began neither drops it nor stops following it', async () => {
  for (const look of [store.refresh, store.poll]) {
    const letGo = hold('listGenerateTasks');
    const looking = look();
    await begin(look.name);
    // The old list lacks the task, so the store asks after it by id. With that failing as well,
    // only its place among the followed tasks keeps it.
    vi.mocked(generationApi.getGenerateTaskStatus).mockRejectedValueOnce(new ApiError('网络请求失败'));
    letGo();
    await looking.catch(() => {});
    expect(shown()).toContain(`${look.name} running`);
    ends(look.name, 'completed');
    // Long enough for both: a failed refresh leaves the pause at 3 seconds, a failed poll doubles
    // it to 6.
    await pass(6000);
    expect(told()).toContain(`${look.name} completed`);
  }
});

test('an answer from before a task’s end doesn’t wake it again', async () => {
  await begin('a');
  const letGo = hold('listGenerateTasks');
  const late = store.refresh();
  // The request has to be out before the task ends, or its answer would already know of the end.
  await settled();
  ends('a', 'completed');
  await pass(3000);
  expect(told()).toEqual(['a completed']);
  // The late list says running, but the store remembers the end and puts that in its place.
  letGo();
  await late;
  await pass(3000);
  expect(shown()).toEqual(['a completed']);
  expect(told()).toEqual(['a completed']);
});

test('two who ask after one task at a time hear of its end once', async () => {
  await begin('a');
  ends('a', 'completed');
  const letGo = hold('getGenerateTaskStatus');
  const one = store.refresh();
  // Brings the first refresh as far as its held question about the task, so the second overtakes
  // it.
  await settled();
  await store.refresh();
  // The first now finds the task no longer followed and returns without telling.
  letGo();
  await one;
  expect(told()).toEqual(['a completed']);
});

test('a cancelled task is gone at once, and a refusal says why', async () => {
  await begin('a');
  const cancel = vi.spyOn(generationApi, 'cancelGenerateTask');
  // A refusal changes nothing in the list, and the task is followed further.
  cancel.mockResolvedValueOnce({ success: false, message: '任务已经结束' });
  expect(await store.cancel('a')).toBe('任务已经结束');
  cancel.mockImplementationOnce(async () => {
    ends('a', 'cancelled');
    return { success: true };
  });
  // After a success the store asks for the status itself. It reads cancelled, which ends the
  // following without news.
  expect(await store.cancel('a')).toBeNull();
  expect(shown()).toEqual(['a cancelled']);
  await pass(10_000);
  expect(told()).toEqual([]);
});

test('nothing of one person’s tasks reaches the next', async () => {
  await begin('a');
  ends('a', 'completed');
  await pass(3000);
  await begin('b');
  ends('b', 'completed');
  // The first refresh hangs on a task's status and the second, below, on the list, so both places
  // where a late answer could get in are tried.
  const letGo = [hold('getGenerateTaskStatus')];
  const late = [store.refresh()];
  await settled();
  letGo.push(hold('listGenerateTasks'));
  late.push(store.refresh());
  const starting = store.start(async () => {
    await pass(0);
    // The person changes while the start is under way, so start answers null and doesn't show the
    // task.
    be(++person);
    return { task_id: 'c' };
  }, task('c'));
  expect(await starting).toBeNull();
  server.tasks.clear();
  for (const free of letGo) free();
  await Promise.all(late);
  await pass(60_000);
  // Undefined and not an empty list: for the new person the server hasn't been asked.
  expect([store.get(), told()]).toEqual([undefined, []]);
});

test('what an earlier start of the app began is found and told too', async () => {
  holds(task('old'), task('older', { status: 'completed' }));
  server.down = true;
  // Nothing is followed yet, but the failure alone is enough to set a new try after 6 seconds.
  await store.poll();
  server.down = false;
  await pass(6000);
  expect(shown()).toEqual(['old running']);
  // Only the whole list has the finished one. It was never followed as running, so it is shown but
  // not told.
  await store.refresh();
  expect(shown()).toEqual(['old running', 'older completed']);
  ends('old', 'completed');
  await pass(3000);
  expect(told()).toEqual(['old completed']);
});
