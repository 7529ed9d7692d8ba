/*
 * Feeds hand-made rows to the helpers behind the chat lists and the stored messages, and compares
 * what comes out. Plain functions are called directly, often with several inputs at once. The test
 * of pinned chats goes further: it replaces the request for sessions by a list in memory and saves
 * a setting first.
 */
import { expect, test, vi } from 'vitest';
import type { LlmModelOption } from '@/lib/api/agents';
import { type ChatSessionRow, getChatSessions, type ProactiveMessage } from '@/lib/api/chat';
import { saveLocalSettings } from './local-settings';
import { messagesFrom } from './messages';
import { labelForProvider, providersFromModels } from './models';
import { getAssistantAvatarStorageKey, getAssistantRemarkStorageKey } from './own-look';
import { pastChats, plannersChats } from './past-chats';
import { proactiveRowMeta } from './reminders';
import { contextTypeOf, headlineOf, mergeChatSessionRows } from './sessions';

/**
 * `day` is the id as well as the last digit of the date, so it has to stay between 1 and 9. `more`
 * comes last and can replace any field, even the id.
 */
const row = (session_id: string, day: number, more = {}): ChatSessionRow => ({
  id: day,
  session_id,
  created_at: `2026-05-0${day}T08:00:00Z`,
  ...more,
});

test('stored words and cards stand in the order of their time', () => {
  const at = (minute: number) => `2026-03-02T08:0${minute}:00Z`;
  const step = { id: 1, name: 'send_message', status: 'done', output: ' 讲过的话 ' };
  // Messages 3 and 4 have to vanish: one has neither words nor readable steps, the other is the
  // system's. Message 2 is empty itself, so its words can come only from the step's output,
  // trimmed.
  const messages = messagesFrom(
    [
      { id: 1, role: 'user', content: '问', created_at: at(1) },
      { id: 2, role: 'assistant', content: '', steps_json: JSON.stringify([step]), created_at: at(2) },
      { id: 3, role: 'assistant', content: '', steps_json: 'x', created_at: at(3) },
      { id: 4, role: 'system', content: '…', created_at: at(4) },
    ],
    [
      { id: 9, card_type: 'calendar', card_data: { type: 'x' }, status: 'confirmed', created_at: at(1) },
      { id: 8, card_kind: 'plugin', card_type: 'scan', card_data: { title: '扫描' }, created_at: at(5) },
    ],
  );
  expect(messages).toMatchObject([
    { id: '1', content: '问' },
    { id: 'card_9', chatCard: { type: 'calendar', _dbId: 9, confirmed: true } },
    { id: '2', content: '讲过的话', actionSteps: [{ name: 'send_message' }] },
    { id: 'card_8', pluginCard: { id: 'scan', title: '扫描', icon: '🔌', type: 'miniprogram' } },
  ]);
});

test('a conversation is listed once, and opened for what it was', () => {
  const rows = [
    row('home_1', 1, { title: '旧' }),
    row('home_1', 2, { title: '新' }),
    row('', 3),
    row('home_2', 4),
  ];
  expect(mergeChatSessionRows(rows).map(({ id }) => id)).toEqual([4, 2]);
  expect(headlineOf(row('home_1', 1, { title: ' ', last_message: '字'.repeat(60) }))).toBe(
    `${'字'.repeat(48)}…`,
  );
  expect(['Companion_1', 'assistant_1', 'SCHEDULE_1', 'x'].map(contextTypeOf)).toEqual([
    null,
    'home_assistant',
    'schedule_planner',
    'general',
  ]);
});

test('a conversation that is kept at the top is there, however many are newer', async () => {
  // All 700 share one time, so home_699, the last of them, can reach the top only through its
  // setting.
  const all = Array.from({ length: 700 }, (_, place) => row(`home_${place}`, 1, { id: place }));
  vi.spyOn(getChatSessions, 'orThrow').mockImplementation(async (asked) => {
    const [from, most] = [asked?.offset ?? 0, asked?.limit ?? 30];
    const ofKind = all.filter(({ session_id }) => session_id.startsWith(asked?.session_id_prefix ?? ''));
    return ofKind.slice(from, from + most);
  });
  await saveLocalSettings('home_699', { pinChat: true });
  for (const load of [pastChats, plannersChats]) {
    const rows = await load(undefined, new AbortController().signal);
    // The count of 700 shows that moving one row up neither doubled nor lost any.
    expect([rows.length, rows[0]?.session_id, rows[1]?.session_id]).toEqual([700, 'home_699', 'home_0']);
  }
});

test('a provider is named after its default model', () => {
  const model = (provider: string, display_name: string, is_default = false): LlmModelOption => ({
    provider,
    display_name,
    is_default,
    model_id: display_name,
  });
  const models = [model('a', 'A1'), model('b', 'B1'), model('b', 'B2', true)];
  expect(providersFromModels(models).map(({ display_name }) => display_name)).toEqual(['B2', 'A1']);
  expect(['', 'B', 'c'].map((key) => labelForProvider(models, key))).toEqual(['系统默认', 'B2', 'c']);
});

// Zero is an id, an empty string is none. Three characters of '../x' become underscores after
// `_join_`, which makes four in a row. Without an id the remark goes by the session, but the
// avatar by the title.
test.each([
  [{ isCompanion: true, joinId: 3 }, '_companion', '_companion'],
  [{ joinId: 0 }, '_join_0', '_join_0'],
  [{ joinId: '../x' }, '_join____x', '_join____x'],
  [{ joinId: '', sessionId: 'app_1', title: '助手' }, '_session_app_1', '_title___'],
  [{}, '_default', '_default'],
])('the look of %o is kept under a name that stays in its folder', (assistant, remark, avatar) => {
  expect(getAssistantRemarkStorageKey(assistant)).toBe(`assistant_remark${remark}`);
  expect(getAssistantAvatarStorageKey(assistant)).toBe(`assistant_avatar${avatar}`);
});

// A caption of spaces counts as none. The second and third rows share an icon under different
// labels, so neither follows from the other.
test.each([
  [{ caption: ' ', category: 'Review' }, '复习提醒', 'refresh-outline'],
  [{ source: 'schedule_due', category: 'learning' }, '学习建议', 'calendar-outline'],
  [{ source: 'study_suggestion', category: 'schedule' }, '今日计划', 'calendar-outline'],
  [{ source: 'heartbeat_signal' }, '心跳提醒', 'heart-outline'],
  [{ caption: '考前', source: 'x' }, '考前', 'notifications-outline'],
])('%o is told as %s', (message, label, icon) => {
  expect(proactiveRowMeta(message as ProactiveMessage)).toMatchObject({ label, icon });
});
