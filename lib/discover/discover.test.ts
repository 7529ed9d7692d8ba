/*
 * Checks the texts of cards, the wording of a channel's last update, the narrowing of categories
 * by kind, the paging of the feed and the search by exam names. Both API modules are replaced by
 * mocks, so nothing reaches a server, and the clock stands still for each test because the update
 * texts depend on the present moment.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { courseApi } from '@/lib/api/courses';
import { type DiscoverFeedItem, getDiscoverLearningFeed } from '@/lib/api/discover';
import { cardOf, formatChannelLastUpdate } from './cards';
import { filterDiscoverSidebarByKind } from './categories';
import { isFound } from './exam-names';
import { discoverFeed, onceEach } from './feed';

// Vitest lifts these calls above the imports, so the modules under test get the mocks too.
vi.mock('@/lib/api/courses', () => ({ courseApi: { listCourses: vi.fn() } }));
vi.mock('@/lib/api/discover', () => ({ getDiscoverLearningFeed: vi.fn() }));
beforeEach(() => {
  vi.useFakeTimers({ now: Date.parse('2026-05-31T12:00:00Z') });
});
afterEach(() => {
  vi.useRealTimers();
});

/**
 * The cast lets each case name only the fields it is about.
 */
const item = (kind: string, fields: object = {}) =>
  ({ kind, id: 1, title: '力学', ...fields }) as DiscoverFeedItem;

// Each text reads badge|meta|description|own|action, with '-' for a missing mark, as seen by
// viewer 7. An own course with a copy shows '我的课程' and no '去学习'.
test.each<[string, DiscoverFeedItem]>([
  ['课程||公开课程 · 0 人学习|-|-', item('course')],
  [
    '视频伴学课|共 12 节 · 3 人学习 · 物理|物理 · 3 人学习|-|去学习',
    item('course', {
      course_type: 'video_companion',
      lesson_unit_count: 0,
      node_count: 12,
      learner_count: 3,
      category: '物理',
      viewer_fork_course_id: 9,
    }),
  ],
  ['课程||公开课程 · 0 人学习|我的课程|-', item('course', { user_id: 7, viewer_fork_course_id: 9 })],
  ['题库|软考|软考 · 0 道题|-|去练习', item('bank', { category_name: ' ', subcategory_name: '软考' })],
  ['题库|共 5 道题|题库 · 5 道题|我的题库|-', item('bank', { creator_user_id: 7, question_count: 5 })],
  ['知识库|2 个资料|暂无介绍|-|-', item('folder', { item_count: 2 })],
  ['频道|尚未更新 · 暂无更新|0 订阅|-|-', item('channel')],
])('stands in a list as %s', (told, one) => {
  const { badge, meta, description, own = '-', action = '-' } = cardOf(one, 7) ?? {};
  expect([badge, meta, description, own, action].join('|')).toBe(told);
});

// The cases sit at the edges, counted from noon on May 31: 59 minutes, exactly 24 hours, 29 days,
// then 30 days, where a date takes over.
test.each([
  ['刚刚更新', '2026-05-31T11:01:00Z'],
  ['1 天前更新', '2026-05-30T12:00:00Z'],
  ['29 天前更新', '2026-05-02T12:00:00Z'],
  ['更新于 05-01', '2026-05-01T12:00:00Z'],
  ['更新于 06-09', '2026-06-09T12:00:00Z'],
  ['尚未更新', 'bald'],
])('%s at %s', (told, time) => expect(formatChannelLastUpdate(time)).toBe(told));

test('a kind is offered only where there is some of it', () => {
  const node = (key: string, counts?: object, more = {}) => ({
    key,
    label: key,
    published_counts: counts,
    ...more,
  });
  // 'new' says it holds 0 and goes, while 'told' says nothing, counts as 1 and stays.
  const nodes = [
    node('__all__', { course: 0 }),
    node('__channel_sidebar__', { course: 5 }),
    node(
      'law',
      { course: 3, bank: 0 },
      { children: [node('civil', { bank: 0 }), node('criminal', { course: 1 })] },
    ),
    node('new', undefined, { published_count: 0 }),
    node('told', undefined),
  ];
  const shown = (kind: 'course' | 'bank' | 'material') =>
    filterDiscoverSidebarByKind(nodes, kind).flatMap(({ key, children = [] }) => [
      key,
      ...children.map((one) => one.key),
    ]);
  expect(shown('course')).toEqual(['__all__', 'law', 'criminal', 'told']);
  expect(shown('bank')).toEqual(['__all__', 'told']);
  // No count of material is given for 'law', so its courses and banks stand in: 3 + 0.
  expect(shown('material')).toContain('law');
});

test('a page of nothing but the learner’s own courses leads on to the next', async () => {
  // Course 1 is the learner's copy of 2, so both items of the first page fall away and the second
  // has to be read.
  vi.mocked(courseApi.listCourses).mockResolvedValue([{ id: 1, title: '', forked_from_id: 2 }]);
  const pages = [
    [item('course'), item('course', { id: 2 })],
    [item('course', { id: 3 }), item('channel')],
  ];
  vi.mocked(getDiscoverLearningFeed).mockImplementation(async (asked) => {
    const page = (asked?.offset ?? 0) / 20;
    return { items: pages[page] ?? [], has_more: page < 1 };
  });
  const { signal } = new AbortController();
  const page = await discoverFeed({ kind: 'all', category_key: '__all__', viewer: 7 }, signal);
  expect([page.items.map(({ id }) => id), page.next_cursor]).toEqual([[3], null]);
  // The same id under another kind is another thing: course 1 and bank 1 stay, the repeated course
  // goes.
  expect(onceEach([item('course'), item('bank'), item('course')])).toHaveLength(2);
});

// In the last case 会 does occur in the description, but one character of 会计 is not enough.
test.each([
  ['法考', { named: ['民法典', '法考'], told: [] }, true],
  ['软考 真题', { named: ['软件设计师'], told: ['历年真题'] }, true],
  ['考公', { named: ['行测', '公考'], told: [] }, true],
  ['会计', { named: ['生物'], told: ['实验中会遇到的问题'] }, false],
])('a search finds an exam by any of its names: %s', (wanted, about, finds) => {
  expect(isFound(wanted, about)).toBe(finds);
});
