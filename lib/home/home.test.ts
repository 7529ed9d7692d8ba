import { beforeEach, expect, test, vi } from 'vitest';
import type { HomeLearningFeedItem, SuggestionFeedItem } from '@/lib/api/home';
import { openPath } from '@/lib/navigation';
import { buildLearningFeedChips, buildLearningFeedRows, feedIsOnlyOnboardingGuideCourses } from './rows';
import { openSuggestion, suggestionCaption } from './suggestions';

vi.mock('@/lib/navigation', () => ({ openPath: vi.fn() }));
beforeEach(() => {
  vi.clearAllMocks();
});

const item = (kind: string, data: object) =>
  ({ kind, id: 1, title: '', data: { id: 1, title: '力学', ...data } }) as HomeLearningFeedItem;

test.each<[string, HomeLearningFeedItem]>([
  ['课程|已学 0/0 小节', item('course', {})],
  [
    '入门指南|已学 2/9 小节 · 包含 3 个内容 · 上次学到：惯性',
    item('course', {
      course_type: 'onboarding_guide',
      node_count: 12,
      user_progress: { total_nodes: 9, completed_nodes: 2 },
      generated_content_count: 3,
      last_studied_node: { title: ' 惯性 ' },
    }),
  ],
  ['练习|12 题 · 3 人在练', item('question_bank', { question_count: 12, usage_count: 3 })],
  ['频道|暂无更新', item('channel', { episode_count: 0 })],
  ['文件夹|空文件夹', item('folder', { contents_count: 0 })],
  ['文件夹|1 子夹', item('folder', { contents_count: 0, children_count: 1 })],
  [
    '文件夹|2 项 · 1 子夹 · 3月5日',
    item('folder', { contents_count: 2, children_count: 1, formatted_date: '3月5日' }),
  ],
  ['计划|草稿 · 4 个任务', item('plan_board', { task_count: 4 })],
])('home tells %s', (told, entry) => {
  const [row] = buildLearningFeedRows([entry]);
  expect(`${row?.badge}|${row?.meta}`).toBe(told);
});

test('the feed keeps the server’s order, without what comes twice or is unknown here', () => {
  const items = [
    item('folder', {}),
    item('course', {}),
    item('folder', {}),
    item('ai_created', { content_format: 'mindmap' }),
    item('robot', {}),
  ];
  const rows = buildLearningFeedRows(items);
  expect(rows.map(({ key }) => key)).toEqual(['folder-1', 'study-1']);
  expect(buildLearningFeedChips(rows).map(({ label, count }) => `${label} ${count}`)).toEqual([
    '全部 2',
    '课程 1',
    '资料 1',
  ]);
  const guide = item('course', { course_type: 'Onboarding_Guide' });
  expect([[guide], [guide, item('folder', {})], []].map(feedIsOnlyOnboardingGuideCourses)).toEqual([
    true,
    false,
    false,
  ]);
});

const suggestion = (fields: Partial<SuggestionFeedItem>) => fields as SuggestionFeedItem;
test.each([
  ['翎建议', { category: 'companion', caption: '小翎的提醒' }],
  ['翎提醒', { caption: '今天的学习计划' }],
  ['翎提醒', { category: 'new', source: 'schedule_today' }],
  ['翎建议', { source: 'study_suggestion' }],
])('%s for %j', (caption, fields) => expect(suggestionCaption(suggestion(fields))).toBe(caption));

test('a suggestion leads to a page with what it says, which counts before what the address says', () => {
  const act = (action: object) =>
    openSuggestion(suggestion({ meta: { action } as SuggestionFeedItem['meta'] }));
  expect(act({ kind: 'navigate', route: '/course/5?from=home&a=b=c', params: { from: 'card' } })).toBe(true);
  expect(openPath).toHaveBeenCalledWith('/course/5', { from: 'card', a: 'b=c' });
  expect(act({ kind: 'open_node', node_id: 7 })).toBe(true);
  expect(openPath).toHaveBeenLastCalledWith('/course/node/[id]', { id: 7 });
  expect([act({ kind: 'navigate' }), act({ kind: 'dance' }), openSuggestion(suggestion({}))]).toEqual([
    false,
    false,
    false,
  ]);
});
