import { router } from 'expo-router';
import { beforeEach, expect, test, vi } from 'vitest';
import { setUserInfo } from '@/lib/api/session';
import { front } from '@/lib/front';
import {
  openHomeAssistantWithPrompt,
  openResourceFinderAssistant,
  openSchedulePlanner,
  openStudyPlanner,
} from './chats';
import { resolveMiniProgramRoute } from './mini-apps';
import { RESOURCE_FINDER_PROMPT_CHAT } from './prompts';
import { FEEDBACK_SOURCE_FLASHCARD_STUDY, openStudyHelpFeedback } from './study-help';

const push = vi.spyOn(router, 'push').mockImplementation(() => {});
const opened = () =>
  push.mock.lastCall?.[0] as unknown as { pathname: string; params: Record<string, unknown> };

const joined = (...items: object[]) =>
  vi.stubGlobal('fetch', async () => new Response(JSON.stringify({ items })));
const first = { id: 1, effective_name: ' ', agent: { slug: 'a' } };
const usual = {
  id: 2,
  effective_name: '小翎',
  is_default: true,
  agent: { emoji: '🪶', welcome_message: '你好' },
};
const scheduler = { id: 3, agent: { slug: 'schedule_assistant' } };

beforeEach(() => {
  localStorage.clear();
});

test('a task goes to its own assistant, else to the default one, else to the first', async () => {
  joined(first, usual, scheduler);
  await openSchedulePlanner();
  expect(opened().params).toMatchObject({ joinId: 3, title: 'AI 排课助手', emoji: '📅' });
  expect(opened().params.sessionId).toMatch(/^schedule_0_\d{13}[a-z\d]{4}$/);
  await openStudyPlanner({ autoPrompt: '' });
  expect(opened().params).toMatchObject({ joinId: 2, title: '小翎', welcomeMessage: '你好', autoPrompt: '' });
  joined(first);
  await setUserInfo({ id: 7 });
  await openResourceFinderAssistant({ autoPrompt: ' ' });
  expect(opened().params).toMatchObject({
    joinId: 1,
    title: '找资料',
    autoPrompt: RESOURCE_FINDER_PROMPT_CHAT,
  });
  expect(opened().params.sessionId).toMatch(/^rfinder_7_/);
});

test('a chat that is slow to open leaves whoever has gone on where they are', async () => {
  joined(first);
  push.mockClear();
  const opening = openStudyPlanner();
  front.set('/question-bank/practice');
  await opening;
  expect(push).not.toHaveBeenCalled();
});

test('without any assistant a task still opens its chat, and home offers some to join', async () => {
  joined();
  await openStudyPlanner();
  expect(opened()).toMatchObject({ pathname: '/agent-chat/[joinId]', params: { joinId: 0 } });
  await openHomeAssistantWithPrompt({ autoPrompt: '你好' });
  expect(opened().pathname).toBe('/agent-list');
});

test('the schedule prompt names what is known', async () => {
  joined(scheduler);
  await openSchedulePlanner({
    courseTitle: '法考',
    defaultStartDate: '2026-03-06',
    defaultDailyMinutes: 0,
    courseId: 5,
  });
  expect(opened().params.courseId).toBe(5);
  expect(opened().params.autoPrompt).toBe(
    '请帮我安排课程「法考」从 2026-03-06的 2 周学习计划，工作日每天 0 分钟。先给出建议方案，确认后再写入日历。',
  );
});

test.each([
  [
    '/pages/study/folder/folder/?folderId=12&folderId=15',
    '',
    { pathname: '/files', params: { folderId: '15' } },
  ],
  ['builtin/calendar?x=1', '', { pathname: '/calendar' }],
  ['/builtin/Calendar', '', null],
  ['/anything', ' Builtin-Word-Memo ', { pathname: '/tools/word-memo' }],
  ['', 'constructor', null],
])('the mini-app at "%s" with the id "%s" opens %j', (path, appId, route) => {
  expect(resolveMiniProgramRoute(path, appId)).toEqual(route);
});

test('a draft for the study help is cut between characters', () => {
  const feedbackSource = FEEDBACK_SOURCE_FLASHCARD_STUDY;
  openStudyHelpFeedback({ feedbackSource, draftBody: ' ' });
  expect(opened().params).toEqual({ source: 'flashcard_study' });
  openStudyHelpFeedback({ feedbackSource, draftBody: '😀'.repeat(800) });
  expect(opened().params.draft).toBe('😀'.repeat(500));
});
