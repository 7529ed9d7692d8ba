import { Worker } from 'node:worker_threads';
import { Refusal } from '../refusal';
import { jobs } from './jobs';

export type Job = { name: keyof typeof jobs; input: unknown[] };
export type Answer =
  | { result: unknown }
  | { refusal: Pick<Refusal, 'status' | 'message' | 'more'> }
  /** A code tells that the disk or the system is at fault, and not what was given. */
  | { failure: string; code?: string };

const MOST_MEMORY = 1024 ** 3;

/**
 * Ends this process when it takes too much memory, also what its libraries take beside JavaScript's own, or when
 * the server has gone. A thread watches, since whatever takes that much keeps the first one busy.
 */
const watch = `const { ppid } = process;
setInterval(() => {
  if (process.memoryUsage.rss() > ${MOST_MEMORY} || process.ppid !== ppid) process.kill(process.pid, 'SIGUSR2');
}, 50)`;
new Worker(watch, { eval: true }).unref();

async function answerTo({ name, input }: Job): Promise<Answer> {
  try {
    const work = jobs[name] as (...input: unknown[]) => unknown;
    return { result: await work(...input) };
  } catch (error) {
    if (error instanceof Refusal)
      return { refusal: { status: error.status, message: error.message, more: error.more } };
    return {
      failure: (error instanceof Error && error.stack) || String(error),
      code:
        error instanceof Error && 'syscall' in error
          ? String((error as NodeJS.ErrnoException).code)
          : undefined,
    };
  }
}

/** Whoever reads one picture often has another, and the models that read them take a second to open. */
const UNTIL_NEXT_PICTURE = 60_000;
let leaving: ReturnType<typeof setTimeout> | undefined;

process.on('message', async (job: Job) => {
  clearTimeout(leaving);
  const answer = await answerTo(job);
  // The server may have ended meanwhile.
  if (!process.connected) return;
  process.send?.(answer, undefined, undefined, () => {
    // What this job leaves behind would count against the next one.
    if (process.memoryUsage.rss() > MOST_MEMORY / 2)
      leaving = setTimeout(process.exit, job.name === 'readPicture' ? UNTIL_NEXT_PICTURE : 0);
  });
});
