/*
 * Reads a task's status at once and then every two seconds, until there is content, the task fails
 * or is cancelled, or the time or the patience with errors runs out.
 */
import { generationApi } from '@/lib/api/generation';
import { leaveOutOfNews } from './news';

const EVERY_MS = 2000;
const LONGEST_MS = 600_000;
/**
 * In a row: each answer sets the count back to 0.
 */
const MOST_FAILURES = 5;

/** Waits for what a task makes, for a form that tells of its progress and its end by itself. */
export function pollUntilContentId(task: string, onProgress: (text: string) => void) {
  // Comes before the first read, so the end can't be announced elsewhere first.
  leaveOutOfNews(task);
  const started = Date.now();
  let failures = 0;
  let isOver = false;

  return new Promise<number>((resolve, reject) => {
    const timer = setInterval(read, EVERY_MS);
    read();

    function end(settle: () => void) {
      isOver = true;
      clearInterval(timer);
      settle();
    }
    async function read() {
      try {
        const { status, progress_text, content_id, error } = await generationApi.getGenerateTaskStatus({
          task,
        });
        // Reads can overlap when one is slow. What arrives after the end must not report progress
        // any more.
        if (isOver) return;
        failures = 0;
        if (progress_text) onProgress(progress_text);
        // Completed without content isn't an end yet; it is read again until the time limit.
        if (status === 'completed' && content_id) end(() => resolve(content_id));
        else if (status === 'failed' || status === 'cancelled')
          end(() => reject(new Error(error || '生成失败')));
        else if (Date.now() - started > LONGEST_MS)
          end(() => reject(new Error('生成超时，请到「生成记录」里查看结果')));
      } catch (error) {
        failures++;
        if (failures >= MOST_FAILURES) end(() => reject(error));
      }
    }
  });
}
