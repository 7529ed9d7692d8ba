/*
 * Runs the store against a mocked server call, with the real cache and localStorage, to show which
 * limits hold at which moment. Each test begins signed out with both emptied, since the store's
 * state lives outside any one test.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { libraryApi } from '@/lib/api/library';
import { cache } from '@/lib/load';
import { setPerson } from '@/lib/person';
import {
  checkUploadFile,
  getUploadLimitsSync,
  hydrateUploadLimitsFromStorage,
  refreshUploadLimits,
} from './store';

const KEPT = 'quorvel:upload-limits-config:v1';
const tier = (name: string) => ({ limits: { [name]: { text: 1 } }, current_tier: name, current_limits: {} });
const held = () => getUploadLimitsSync()?.current_tier;
const ask = vi.spyOn(libraryApi, 'getUploadLimitsConfig');

beforeEach(() => {
  setPerson(null);
  cache.clear();
  localStorage.clear();
  ask.mockReset().mockResolvedValue(tier('guest'));
});

test('the server is asked once for all who ask together, and again when told to', async () => {
  // checkUploadFile knows no limits yet, so it asks too and joins the request under way. The later
  // refresh finds a fresh answer and sends nothing.
  await Promise.all([refreshUploadLimits(), refreshUploadLimits(), checkUploadFile({ name: 'a.txt' })]);
  await refreshUploadLimits();
  expect(ask).toHaveBeenCalledTimes(1);
  await refreshUploadLimits({ force: true });
  expect(ask).toHaveBeenCalledTimes(2);
});

test("last time's limits hold only until the server answers, and stay when it doesn't", async () => {
  localStorage.setItem(KEPT, JSON.stringify(tier('kept')));
  await hydrateUploadLimitsFromStorage();
  expect(held()).toBe('kept');
  ask.mockRejectedValueOnce(new Error('offline'));
  await refreshUploadLimits();
  expect(held()).toBe('kept');
  // The failure left the kept limits with their very old date, so they still count as stale and
  // the server is asked again.
  await refreshUploadLimits();
  expect(held()).toBe('guest');
  expect(JSON.parse(localStorage.getItem(KEPT) ?? '').current_tier).toBe('guest');
});

test('whoever signs in has their own limits at once, whatever was on its way', async () => {
  // Holds the guest's answer open, so that it can arrive after the learner's.
  let answerGuest = (_: ReturnType<typeof tier>) => {};
  ask.mockReturnValueOnce(new Promise((resolve) => (answerGuest = resolve)));
  const late = refreshUploadLimits();
  ask.mockResolvedValue(tier('learner'));
  setPerson({ id: 1 });
  await vi.waitFor(() => expect(held()).toBe('learner'));
  // The late answer may change neither the cache nor what is stored.
  answerGuest(tier('guest'));
  await late;
  expect(held()).toBe('learner');
  expect(localStorage.getItem(KEPT)).toContain('learner');
});
