import { ApiError } from './error';

export class TimedOut extends ApiError {
  constructor() {
    super('请求超时，请检查网络连接');
  }
}

/** Waits so long and no longer, also for what doesn't heed the `signal` to stop. */
export async function withinTime<Result>(limit: number, work: (signal: AbortSignal) => Promise<Result>) {
  const stopping = new AbortController();
  let timer: ReturnType<typeof setTimeout> | undefined;
  const late = new Promise<never>((_, reject) => {
    timer = setTimeout(() => {
      reject(new TimedOut());
      stopping.abort();
    }, limit);
  });
  try {
    return await Promise.race([work(stopping.signal), late]);
  } finally {
    clearTimeout(timer);
  }
}
