import { AppState } from 'react-native';
import { ApiError } from '@/lib/api/error';
import { type GenerateTask, generationApi } from '@/lib/api/generation';
import { loadable } from '@/lib/api/loadable';
import { logger } from '@/lib/logger';
import { forgetWithPerson } from '@/lib/person';
import { createStore } from '@/lib/store';
import { firstCharacters } from '@/lib/text';
import { tracker } from '@/lib/tracking/tracker';

const FOREGROUND_MS = 3000;
const BACKGROUND_MS = 15_000;
const LONGEST_MS = 30_000;
const ACTIVE = { status: 'pending,running', limit: 50 };

export const isActive = ({ status }: GenerateTask) => status === 'pending' || status === 'running';

/** What is known of one person's tasks. Another person gets a new one, so that late answers change nothing there. */
const newWatch = () => ({
  /** Stay here until their end was read. */
  running: new Set<string>(),
  /** How tasks ended: an older answer may still call them running. */
  ended: new Map<string, GenerateTask>(),
  failures: 0,
  asking: false,
  /** A start got no answer: the server may have taken it all the same. */
  isUnsure: false,
  timer: undefined as ReturnType<typeof setTimeout> | undefined,
});
let watch = newWatch();

/** The newest first; undefined until the server has been asked. */
const tasks = createStore<GenerateTask[] | undefined>(undefined);

const currentPollMs = () =>
  Math.min(
    (AppState.currentState === 'active' ? FOREGROUND_MS : BACKGROUND_MS) * 2 ** watch.failures,
    LONGEST_MS,
  );
/** The pause before the next try, while the server doesn't answer; else null. */
const retryMs = createStore<number | null>(null);

type Listener = (task: GenerateTask) => void;
const listeners = { completed: new Set<Listener>(), failed: new Set<Listener>() };
const on = (end: keyof typeof listeners) => (listener: Listener) => {
  listeners[end].add(listener);
  return () => {
    listeners[end].delete(listener);
  };
};

function tellOfEnd(task: GenerateTask) {
  const { task_id, task_type, status, item_count, content_id, error } = task;
  if (status !== 'completed' && status !== 'failed') return;
  const outcome =
    status === 'completed'
      ? { phase: 'complete', item_count, content_id: content_id ?? undefined }
      : { phase: 'failed', error: firstCharacters(error ?? '', 200) || undefined };
  tracker.trackGenerate(task_type, { ...outcome, task_id });
  for (const listener of [...listeners[status]]) listener(task);
}

/** Takes what the server said into the list. Its whole list may be older than what was followed since. */
function take(answered: GenerateTask[], isWhole = false) {
  const { running, ended } = watch;
  const kept = (tasks.get() ?? []).filter(
    ({ task_id }) => !isWhole || running.has(task_id) || ended.has(task_id),
  );
  const byId = new Map(kept.map((task) => [task.task_id, task]));
  for (const task of answered) {
    const newest = (isActive(task) && ended.get(task.task_id)) || task;
    byId.set(task.task_id, newest);
    if (isActive(newest)) running.add(task.task_id);
  }
  tasks.set([...byId.values()].sort((one, other) => (other.created_at ?? 0) - (one.created_at ?? 0)));
}

/** Asks after one task, and tells of its end. */
async function askAfter(task_id: string) {
  const task = await generationApi.getGenerateTaskStatus({ task: task_id }).catch((error: unknown) => {
    if (error instanceof ApiError && error.status === 404) return null;
    throw error;
  });
  // Another answer has told of its end meanwhile, or somebody else has signed in.
  if (!watch.running.has(task_id)) return;
  if (task && isActive(task)) return take([task]);
  watch.running.delete(task_id);
  if (!task) return tasks.set(tasks.get()?.filter((one) => one.task_id !== task_id));
  watch.ended.set(task_id, task);
  take([task]);
  tellOfEnd(task);
}

async function ask(isWhole: boolean) {
  const asked = watch;
  const answer = await generationApi.listGenerateTasks(isWhole ? {} : ACTIVE);
  if (asked !== watch) return;
  take(answer.tasks, isWhole);
  const active = new Set(answer.tasks.filter(isActive).map(({ task_id }) => task_id));
  const others = [...watch.running].filter((task_id) => !active.has(task_id));
  await Promise.all(others.map(askAfter));
}

/** Asks for the running tasks, and again after a while for as long as there are any, or no answer came. */
async function poll() {
  const asked = watch;
  if (asked.asking) return;
  asked.asking = true;
  const isWhole = asked.isUnsure;
  try {
    await ask(isWhole);
    asked.failures = 0;
    if (isWhole) asked.isUnsure = false;
  } catch (error) {
    asked.failures++;
    logger.error('[generateTasksStore] 轮询失败', error);
  }
  asked.asking = false;
  if (asked === watch) keepPolling();
}

function keepPolling() {
  retryMs.set(watch.failures ? currentPollMs() : null);
  clearTimeout(watch.timer);
  if ((watch.running.size || watch.failures || watch.isUnsure) && !watch.asking)
    watch.timer = setTimeout(poll, currentPollMs());
}

AppState.addEventListener('change', (state) => {
  if (state === 'active' && watch.running.size) poll();
  else keepPolling();
});

forgetWithPerson(() => {
  clearTimeout(watch.timer);
  watch = newWatch();
  tasks.set(undefined);
  retryMs.set(null);
});

type NewTask = Pick<GenerateTask, 'task_type' | 'title' | 'progress_text'> & Partial<GenerateTask>;

/** Shows a task that the server has taken, and follows it. */
function addOptimistic(task: NewTask & { task_id: string }) {
  take([{ status: 'running', item_count: 0, created_at: Math.floor(Date.now() / 1000), ...task }]);
  keepPolling();
}

/** What the server is making for the learner. Whoever waits for a task's end is told of it once. */
export const generateTasksStore = {
  get: tasks.get,
  subscribe: tasks.subscribe,
  retryMs,
  onCompleted: on('completed'),
  onFailed: on('failed'),

  /** Finds out what is running, also from an earlier start of the app. */
  poll,

  /** Reads the whole list. */
  refresh: loadable('generation tasks', async () => {
    await ask(true).finally(keepPolling);
    return tasks.get() ?? [];
  }),

  /** Ends a task, and answers why when the server won't. */
  async cancel(task_id: string) {
    const { success, message } = await generationApi.cancelGenerateTask({ task: task_id });
    if (success) await askAfter(task_id).then(keepPolling, () => {});
    return success ? null : (message ?? '');
  },

  /**
   * Shows a task as soon as the server has taken it, and answers its id. Null when somebody else has signed in
   * meanwhile.
   */
  async start(begin: () => Promise<{ task_id: string }>, task: NewTask) {
    const asked = watch;
    const before = tasks.get() ?? [];
    const { task_id } = await begin().catch(async (error: unknown) => {
      if (asked !== watch || (error instanceof ApiError && error.status)) throw error;
      asked.isUnsure = true;
      await poll();
      const isIt = ({ task_id, task_type, title }: GenerateTask) =>
        task_type === task.task_type &&
        title === task.title &&
        !before.some((one) => one.task_id === task_id);
      const taken = tasks.get()?.find((one) => isActive(one) && isIt(one));
      if (!taken) throw error;
      return taken;
    });
    if (asked !== watch) return null;
    addOptimistic({ ...task, task_id });
    return task_id;
  },

  addOptimistic,
};
