/*
 * Runs `helpApi.chatStream` against a stubbed `fetch` and checks what its listener hears. Each
 * callback adds its name and values to the shared `told`, so a test compares the whole sequence,
 * including that nothing follows an ending. `beforeEach` empties that record and resets the stub
 * before each test.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { helpApi } from './help';
import { clearAuthState } from './session';

let told: unknown[][] = [];
/**
 * `told` is looked up when the callback fires, not when it is made, so the one `listener` keeps
 * working after `beforeEach` assigns a new array.
 */
const tell =
  (name: string) =>
  (...values: unknown[]) =>
    told.push([name, ...values]);
const listener = {
  onStart: tell('start'),
  onChunk: tell('piece'),
  onDone: tell('done'),
  onError: tell('error'),
};
const ask = () => helpApi.chatStream({ message: '怎么导出？', session_id: 's' }, listener);
const fetching = vi.fn<typeof fetch>();

/** An answer that arrives in these pieces. */
const arriving = (...pieces: Uint8Array[]) =>
  new Response(
    new ReadableStream({
      async start(controller) {
        for (const piece of pieces) {
          controller.enqueue(piece);
          // Gives the reader a turn between pieces, so that they arrive over time and not all at
          // once.
          await new Promise((resolve) => setTimeout(resolve));
        }
        controller.close();
      },
    }),
  );
const bytes = (text: string) => new TextEncoder().encode(text);
const line = (event: object) => `data: ${JSON.stringify(event)}\n\n`;

beforeEach(async () => {
  told = [];
  fetching.mockReset();
  vi.stubGlobal('fetch', fetching);
  await clearAuthState();
});

test('an answer comes together from pieces that are cut anywhere', async () => {
  // Between the good events lie an `event:` line and broken JSON, which must be skipped. The last
  // event has no newline after it, so it is only read because the end of the stream releases the
  // unfinished line.
  const whole = bytes(
    `${line({ type: 'start', agent: { name: '小翎' } })}event: x\ndata: {broken\n${line({ type: 'content', content: '点右上角' })}${line({ type: 'content', content: '导出' })}data: {"type":"done","full_answer":""}`,
  );
  // The first byte of 右, 0xE5, also begins 小 in the name, which comes earlier. The cut therefore
  // falls one byte into a three-byte character, and the decoder has to carry that byte over to the
  // next piece.
  const cut = whole.indexOf(bytes('右')[0] ?? 0) + 1;
  fetching.mockResolvedValue(
    arriving(whole.slice(0, cut), whole.slice(cut, cut + 40), whole.slice(cut + 40)),
  );
  ask();
  await vi.waitFor(() => expect(told.at(-1)?.[0]).toBe('done'));
  expect(told).toEqual([
    ['start', { name: '小翎' }],
    ['piece', '点右上角'],
    ['piece', '导出'],
    ['done', '点右上角导出'],
  ]);
});

// Answers are made by functions because the body of a `Response` can be read only once. The first
// case sends two errors and a "done", of which only the first error may be told.
test.each([
  [
    'error event',
    () => arriving(bytes(line({ type: 'error', error: '太忙了' }).repeat(2) + line({ type: 'done' }))),
    '太忙了',
  ],
  ['refusal', () => new Response('{"detail":"提问太频繁"}', { status: 429 }), '提问太频繁'],
  ['refusal without words', () => new Response('', { status: 502 }), 'HTTP 502'],
])('one %s ends it', async (_, answer, message) => {
  fetching.mockImplementation(async () => answer());
  ask();
  await vi.waitFor(() => expect(told).toEqual([['error', message]]));
  // Leaves time for a second ending to show up before the count is checked.
  await new Promise((resolve) => setTimeout(resolve, 20));
  expect(told).toHaveLength(1);
});

test('a lost connection and a silent one are told', async () => {
  fetching.mockRejectedValueOnce(new TypeError('Failed to fetch'));
  ask();
  await vi.waitFor(() => expect(told).toEqual([['error', '网络连接错误']]));
  // The clock must be faked before `ask`, or the call's time limit would run on a real timer. This
  // `fetch` never settles, so only the limit of 300,000 ms can end the call.
  vi.useFakeTimers();
  fetching.mockReturnValue(new Promise(() => {}));
  ask();
  await vi.advanceTimersByTimeAsync(300_000);
  vi.useRealTimers();
  expect(told.at(-1)).toEqual(['error', '请求超时']);
});

test('a stopped question tells nothing more, even when it was stopped before it went out', async () => {
  const piece = bytes(line({ type: 'content', content: '答' }));
  const later = new TransformStream<Uint8Array, Uint8Array>();
  const writer = later.writable.getWriter();
  fetching.mockImplementation(async (_, options) => {
    // A stub does not heed the signal by itself. Throwing here, as a real `fetch` would, keeps the
    // call that was stopped at once from taking the stream meant for the second.
    options?.signal?.throwIfAborted();
    return new Response(later.readable);
  });
  ask()();
  const stop = ask();
  await writer.write(piece);
  await vi.waitFor(() => expect(told).toEqual([['piece', '答']]));
  stop();
  // The stream is not tied to the signal, so this piece still gets through after the stop and has
  // to be dropped on the way to the listener.
  await writer.write(piece);
  await writer.close();
  await new Promise((resolve) => setTimeout(resolve, 20));
  expect(told).toHaveLength(1);
});
