/*
 * Runs the tracking core on fake timers with an in-memory adapter, and checks when batches leave,
 * what they hold and in which order. The adapter notes each post in `posts` and answers with
 * `status`, where 0 makes it throw as if offline. Clicks carry their number as the button's name,
 * so order and loss can be read back from the posts.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { createTrackingCore, type TrackingAdapter } from './core';

type Post = Parameters<TrackingAdapter['postEvents']>;

let posts: Post[] = [];
let status = 200;
let kept: string | null = null;
let tracker = core();

function core() {
  return createTrackingCore('https://test/api/v1/', {
    device: { platform: 'app', app_version: '1', device_model: 'm', os_version: 'o' },
    getAnonymousId: async () => kept,
    setAnonymousId: async (id) => {
      kept = id;
    },
    async postEvents(...post) {
      posts.push(post);
      if (!status) throw new Error('offline');
      return { ok: status === 200, status };
    },
  });
}

const record = (from: number, to: number) => {
  for (let number = from; number < to; number++) tracker.trackClick(String(number));
};
const numbersOf = ([, { events }]: Post) => events.map(({ properties }) => Number(properties?.button_name));
/**
 * One default flush interval; the async form also lets the promises of a post settle.
 */
const tick = () => vi.advanceTimersByTimeAsync(10_000);

beforeEach(async () => {
  vi.useFakeTimers();
  vi.spyOn(console, 'warn').mockImplementation(() => {});
  posts = [];
  status = 200;
  kept = null;
  tracker = core();
  await tracker.init();
});
afterEach(() => {
  tracker.stop();
  vi.useRealTimers();
});

test('events leave every ten seconds, or when thirty wait, under the id that the device keeps', async () => {
  record(0, 2);
  await tick();
  record(2, 32);
  // No time passes here, so the second post comes from the full buffer and not from the timer.
  await vi.advanceTimersByTimeAsync(0);
  expect(posts.map(numbersOf).map(({ length }) => length)).toEqual([2, 30]);
  expect(posts[0]?.[0]).toBe('https://test/api/v1/tracking/events');
  expect(posts[0]?.[1].anonymous_id).toMatch(
    /^[\da-f]{8}-[\da-f]{4}-4[\da-f]{3}-[89ab][\da-f]{3}-[\da-f]{12}$/,
  );
  expect(posts[1]?.[1].anonymous_id).toBe(kept);
});

test.each([500, 0])(
  'while the server answers %i, events wait in their order and it is not hammered',
  async (refusal) => {
    status = refusal;
    // The thirtieth click starts the only post. The other 45 wait behind it, and its refusal puts
    // the 30 back in front of them.
    record(0, 75);
    await vi.advanceTimersByTimeAsync(0);
    record(75, 80);
    await vi.advanceTimersByTimeAsync(0);
    expect(posts).toHaveLength(1);
    status = 200;
    posts = [];
    await tick();
    await tick();
    expect(posts.flatMap(numbersOf)).toEqual([...Array(80).keys()]);
    // 80 events leave as 50 and then 30, since a batch holds 50 at most.
    expect(posts).toHaveLength(2);
  },
);

test('a server that refuses for long costs the oldest events only', async () => {
  status = 500;
  record(0, 1000);
  await tick();
  status = 200;
  posts = [];
  // 300 held events need six batches of 50; the spare ticks would show anything sent twice.
  for (let ticks = 0; ticks < 10; ticks++) await tick();
  expect(posts.flatMap(numbersOf)).toEqual([...Array(300).keys()].map((number) => number + 700));
});
