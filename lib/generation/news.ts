import type { GenerateTask } from '@/lib/api/generation';
import { forgetWithPerson } from '@/lib/person';
import type { Screen } from '@/lib/screens';
import { createStore } from '@/lib/store';
import { generateTasksStore } from './tasks';

/** Tasks whose end the learner hasn't been told of, the first to end first. */
export const taskNews = createStore<GenerateTask[]>([]);

const ASKING: Screen[] = [
  '/question-bank/practice',
  '/anki/flashcard',
  '/study_detail/cloze',
  '/tools/random-recite',
  '/tools/word-memo/review',
  '/tools/word-memo/dictate',
  '/baidu-netdisk',
];
/** Whoever is being asked something there is told once they have left. */
export const isAsking = (path: string) => ASKING.some((screen) => screen === path);

const leftOut = new Set<string>();
/** For a task whose end the learner sees where it was begun. */
export const leaveOutOfNews = (task_id: string) => {
  leftOut.add(task_id);
};

function add(task: GenerateTask) {
  if (!leftOut.has(task.task_id)) taskNews.set([...taskNews.get(), task]);
}
generateTasksStore.onCompleted(add);
generateTasksStore.onFailed(add);
forgetWithPerson(() => taskNews.set([]));

export const heard = (told: GenerateTask[]) =>
  taskNews.set(taskNews.get().filter((task) => !told.includes(task)));
