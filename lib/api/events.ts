import type { Options } from './call';
import { lostConnection, open } from './direct';
import { ApiError } from './error';
import type { Endpoint, Values } from './path';

const TIME_LIMIT = 300_000;
export const EVENTS = 'text/event-stream';

/** Tells each server-sent event as it arrives: a line "data: …" is one, as JSON. Other lines are skipped. */
export async function readEvents<Event>(answer: Response, onEvent: (event: Event) => void) {
  const reader = answer.body?.getReader();
  if (!reader) throw new ApiError('无法读取响应流');
  const decoder = new TextDecoder();
  for (let tail = '', done = false; !done; ) {
    const piece = await reader.read().catch(lostConnection);
    done = piece.done;
    const lines = (tail + decoder.decode(piece.value, { stream: !done })).split('\n');
    tail = done ? '' : (lines.pop() ?? '');
    for (const event of lines.flatMap(eventIn<Event>)) onEvent(event);
  }
}

function eventIn<Event>(line: string): Event[] {
  if (!line.startsWith('data:')) return [];
  try {
    return [JSON.parse(line.slice('data:'.length))];
  } catch {
    return [];
  }
}

type Listener<Event> = {
  /** Whatever it throws ends the call as an error. */
  onEvent: (event: Event) => void;
  onDone?: () => void;
  onError?: (message: string) => void;
};

/**
 * Opens a stream and answers at once how to stop it. One ending is told, `onDone` or `onError`; after a stop
 * nothing is.
 */
export function listen<Event>(
  endpoint: Endpoint,
  params: Values,
  options: Options,
  { onEvent, onDone, onError }: Listener<Event>,
) {
  const line = new AbortController();
  const end = (tell?: () => void) => {
    if (line.signal.aborted) return;
    clearTimeout(timer);
    line.abort();
    tell?.();
  };
  const timer = setTimeout(() => end(() => onError?.('请求超时')), TIME_LIMIT);
  open(endpoint, params, { ...options, accept: EVENTS, signal: line.signal })
    .then((answer) => readEvents<Event>(answer, (event) => line.signal.aborted || onEvent(event)))
    .then(
      () => end(onDone),
      (error: Error) => end(() => onError?.(error.message)),
    );
  return () => end();
}
