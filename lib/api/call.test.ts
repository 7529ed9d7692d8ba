/*
 * Checks what the api modules really send and what they make of the replies, with `fetch` replaced
 * and everything else real. Each request is noted in `sent`, and `answer` decides the reply, so a
 * test sets `answer` first, calls a function and then compares. The cases cover where parameters
 * go, what guests get, how failures are told and how a list of many pages ends.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { getInstalledApps, getMarketApps } from './apps';
import { getChatSessions, listProactiveMessages, markProactiveRead } from './chat';
import { courseApi, markNodeItemCompleted } from './courses';
import {
  getQuestionBankItemsByIds,
  getQuestionItemsFavoritesStatus,
  toggleQuestionItemFavorite,
} from './question-banks';
import { clearAuthState, http, setUserInfo } from './session';
import { studyApi } from './study';

type Sent = { call: string; body?: unknown };
let sent: Sent[] = [];
/**
 * Gets the method and path, so one test can answer two requests differently.
 */
let answer: (call: string) => Response;
const reply = (body: unknown, status = 200) => new Response(JSON.stringify(body), { status });

// Starts each test with an empty log, a plain `{}` as reply and learner 7 signed in, which is
// where `user_id=7` in the expected calls comes from. The console is muted because failures are
// provoked on purpose.
beforeEach(async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {});
  vi.spyOn(console, 'warn').mockImplementation(() => {});
  sent = [];
  answer = () => reply({});
  vi.stubGlobal('fetch', async (url: string, { method, body }: RequestInit = {}) => {
    // The server's address is cut off, so expectations begin at the path and hold for any address.
    const call = `${method} ${url.replace(http.apiBaseUrl, '')}`;
    sent.push(body ? { call, body: JSON.parse(String(body)) } : { call });
    return answer(call);
  });
  await setUserInfo({ id: 7 });
});

// Each row has a name, the call to make, the method and address expected, and a body where one
// should be sent.
test.each<[unknown, () => Promise<unknown>, string, object?]>([
  ['a list without wishes', () => studyApi.listFolders(), 'GET /study/folders'],
  [
    'only what is given, 0 and false too',
    () => studyApi.listContents({ folder_id: 0, source_type: '', root_only: false, limit: null }),
    'GET /study/contents?folder_id=0&root_only=false',
  ],
  [
    'a token with letters that an address reads otherwise',
    () => studyApi.getSharedContentPreview({ token: 'a/b c', content_id: 3 }),
    'GET /study/folders/by-share-token/a%2Fb%20c/contents/3/preview',
  ],
  [
    'a list, its name once for each',
    () => getQuestionItemsFavoritesStatus.quietly({ bank_id: 1, item_ids: [4, 5] }),
    'GET /question-banks/1/items/favorites-status?item_ids=4&item_ids=5',
  ],
  ['a default', () => studyApi.deleteFolder({ folder_id: 3 }), 'DELETE /study/folders/3?permanent=false'],
  [
    'a change in the address, where an emptied field has to arrive',
    () => studyApi.updateFolder({ folder_id: 3, description: '', icon: null, is_pinned: false }),
    'PUT /study/folders/3?description=&is_pinned=false',
  ],
  [
    'a body with its defaults',
    () => studyApi.generateMindmapAsync({ source_content_id: 9, depth: 0 }),
    'POST /study/generate/mindmap/async',
    { depth: 0, source_content_id: 9 },
  ],
  [
    'no filter where the screen chose none',
    () => studyApi.listQaExplainHistory({ source: 'all', q: '  ' }),
    'GET /study/generate/qa-explain/history',
  ],
  [
    'a body, without what the path has taken',
    () => studyApi.setFolderDiscoverVisibility({ folder_id: 3, is_public: true }),
    'POST /study/folders/3/discover-visibility',
    { is_public: true },
  ],
  ['the learner in the address', () => getChatSessions.quietly(), 'GET /chat/sessions?user_id=7&limit=30'],
  [
    'the learner in the address, and the rest in the body',
    () => courseApi.updateCourse({ course_id: 5, layout: 'timeline' }),
    'PUT /learning/courses/5?user_id=7',
    { layout: 'timeline' },
  ],
  [
    'what is always the same',
    () => markNodeItemCompleted.quietly({ item_id: 4 }),
    'POST /learning/items/4/progress?user_id=7&progress_percent=100&completed=true',
  ],
  [
    'the learner in the body',
    () => studyApi.applyScheduleTemplate({ template_id: 2, start_date: '2026-03-01' }),
    'POST /templates/2/apply',
    { start_date: '2026-03-01', user_id: 7 },
  ],
  [
    'values held within what the server takes',
    () => listProactiveMessages({ limit: 500 }),
    'GET /chat/proactive-messages?user_id=7&limit=100&unread_only=false',
  ],
])('sends %s', async (_, ask, call, body) => {
  await ask();
  // Comparing the whole log also proves that there was exactly one request.
  expect(sent).toEqual([body ? { call, body } : { call }]);
});

test('guests are told, or get nothing, without a call', async () => {
  // Undoes the sign-in of `beforeEach`. What follows shows the different ways to turn a guest
  // away: an error, an empty page, null and false. The empty log at the end proves that none of
  // them reached the network.
  await clearAuthState();
  await expect(studyApi.joinTemplateAsPlan({ template_id: 2 })).rejects.toThrow('需要登录');
  expect(await listProactiveMessages()).toEqual({ total: 0, unread_count: 0, messages: [] });
  expect(await markProactiveRead({ message_id: 1 })).toBeNull();
  expect(await courseApi.deleteCourse.quietly({ course_id: 5 })).toBe(false);
  expect(sent).toEqual([]);
});

test('a failure is an empty answer, or an error for whoever asks for it', async () => {
  // The text under `detail` has to come out as the error's message when `orThrow` is used, while
  // `quietly` swallows it for the fallback.
  answer = () => reply({ detail: '维护中' }, 503);
  expect(await getChatSessions.quietly()).toEqual([]);
  await expect(getChatSessions.orThrow()).rejects.toThrow('维护中');
  expect(await toggleQuestionItemFavorite.quietly({ bank_id: 1, item_id: 2 })).toBeNull();
});

// An empty list of ids is answered on the spot.
test('nothing is asked about no questions', async () => {
  expect(await getQuestionBankItemsByIds.quietly({ bank_id: 1, ids: [] })).toEqual({ items: [], total: 0 });
  expect(sent).toEqual([]);
});

test('a code in the answer is a refusal, too', async () => {
  // The HTTP status is 200 here, so only `errcode` tells of the refusal. The app in the reply must
  // not get through.
  answer = () => reply({ errcode: 403, errmsg: '未开放', apps: [{ app_id: 1 }] });
  expect(await getInstalledApps.quietly()).toEqual([]);
  await expect(getInstalledApps.orThrow()).rejects.toThrow('未开放');
});

test('the market comes page by page, as far as it goes', async () => {
  const full = Array.from({ length: 100 }, (_, id) => ({ id }));
  const pages = (second: () => Response) => {
    sent = [];
    // The first page is always full and promises 150 in all, so a second has to be fetched;
    // `second` decides how that one turns out. `page_size=100` doesn't match the pattern.
    answer = (call) => (/page=1&/.test(call) ? reply({ errcode: 0, total: 150, apps: full }) : second());
    return getMarketApps.quietly({ q: ' 背单词 ' });
  };
  // 100 and 50 reach the total, so no third page is asked for. The second page repeats ids 50 to
  // 99, and they are counted again: pages are joined without removing repeats.
  expect(await pages(() => reply({ errcode: 0, total: 150, apps: full.slice(50) }))).toHaveLength(150);
  expect(sent).toHaveLength(2);
  // A refusal by code ends the search and keeps the 100 found so far.
  expect(await pages(() => reply({ errcode: 500 }))).toHaveLength(100);
  // An HTTP error is thrown instead, so the first page is lost with it and the fallback is all
  // that remains.
  expect(await pages(() => reply({}, 500))).toEqual([]);
  // Every page is full and the total is never reached, so only the cap on pages ends it: 40 pages
  // of 100 make 4000.
  answer = () => reply({ errcode: 0, total: 1e6, apps: full });
  expect(await getMarketApps.quietly()).toHaveLength(4000);
});
