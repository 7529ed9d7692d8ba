import { wordsOf } from '@/lib/error-words';
import { front } from '@/lib/front';
import { alert, tell as tellFirst } from '@/lib/platform/dialog';
import { nounOf, progressOf, taskTypeOf } from './task-types';
import { generateTasksStore } from './tasks';

type Start = {
  task_type: string;
  title: string;
  /** What the result is called, where the screen has a word of its own. */
  noun?: string;
  /** Asks the server to begin. */
  begin: () => Promise<{ task_id: string }>;
  /** Tells of a failure, where the screen has a place of its own for it. */
  tell?: (error: unknown) => unknown;
};

const tellInDialog = (error: unknown) => tellFirst('生成失败', wordsOf(error, '请稍后重试'), '知道了');

/**
 * Has something made: it shows among the running tasks at once. Answers the task's id, or null once the learner has
 * read why there is none.
 */
export async function startTask({ task_type, title, noun, begin, tell = tellInDialog }: Start) {
  const screen = front.get();
  const type = { ...taskTypeOf(task_type), ...(noun && { noun }) };
  try {
    const id = await generateTasksStore.start(begin, { task_type, title, progress_text: progressOf(type) });
    if (id) alert('任务已创建', `${nounOf(type)}正在后台生成中，完成后会通知你`);
    return id;
  } catch (error) {
    // Whoever has gone on isn't called back.
    if (front.get() === screen) await tell(error);
    return null;
  }
}
