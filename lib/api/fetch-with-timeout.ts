/** One plain call without token or headers of its own. Only the wait for the answer's head is bounded. */
export async function fetchWithTimeout(url: string, options: RequestInit = {}, timeoutMs = 15_000) {
  const limit = new AbortController();
  const stop = () => limit.abort();
  const timer = setTimeout(stop, timeoutMs);
  if (options.signal?.aborted) stop();
  options.signal?.addEventListener('abort', stop);
  try {
    return await fetch(url, { ...options, signal: limit.signal });
  } catch (error) {
    throw limit.signal.aborted ? new Error(`请求超时（${timeoutMs}ms）`) : error;
  } finally {
    clearTimeout(timer);
    options.signal?.removeEventListener('abort', stop);
  }
}
