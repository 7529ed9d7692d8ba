import type { GenerateTask } from '@/lib/api/generation';
import { forgetWithPerson } from '@/lib/person';
import { createStore } from '@/lib/store';
import { generateTasksStore } from './tasks';

/** Tasks whose end the learner hasn't been told of, the first to end first. */
export const taskNews = createStore<GenerateTask[]>([]);

const add = (task: GenerateTask) => taskNews.set([...taskNews.get(), task]);
generateTasksStore.onCompleted(add);
generateTasksStore.onFailed(add);
forgetWithPerson(() => taskNews.set([]));

export const nextNews = () => taskNews.set(taskNews.get().slice(1));
