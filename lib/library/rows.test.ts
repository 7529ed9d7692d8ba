import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { shownFirst } from './opening';
import {
  formatOptions,
  getDateGroupLabel,
  ofFormat,
  ofTab,
  recentLines,
  recentTimeBucketFromIso,
  rowsOf,
  sortAllTabRowsWithPinnedKinds,
  timeOptions,
} from './rows';

const at = (day: number, hour = 12) => new Date(2025, 2, day, hour).toISOString();
beforeEach(() => vi.useFakeTimers({ now: new Date(2025, 2, 20, 9) }));
afterEach(() => vi.useRealTimers());

const rows = () => [
  ...rowsOf('folder', [{ id: 1, title: '文件夹', created_at: at(1) }]),
  ...rowsOf('content', [
    { id: 5, title: '旧', content_format: 'pdf', created_at: at(2) },
    { id: 6, title: '新', content_format: 'pdf', created_at: at(20, 8) },
    { id: 7, title: '同时', content_format: 'image', created_at: at(20, 8) },
    { id: 8, title: '无时间', content_format: 'image' },
  ]),
  ...rowsOf('course', [{ id: 2, title: '课程', last_activity_at: at(19), created_at: at(1) }]),
  ...rowsOf('bank', [
    { id: 3, title: '题库' },
    { id: 4, title: '后来的题库', created_at: at(20, 7) },
  ]),
  ...rowsOf('channel', [{ id: 9, title: '频道', episode_count: 0, last_episode_at: at(10) }]),
];
const named = (list: ReturnType<typeof recentLines>) =>
  list.map((line) => (typeof line === 'string' ? line : `${line.kind} ${line.id}`));

it('shows everything by kind, and each kind newest first', () => {
  expect(named(sortAllTabRowsWithPinnedKinds(rows()))).toEqual([
    'folder 1',
    'course 2',
    'bank 4',
    'bank 3',
    'channel 9',
    'content 7',
    'content 6',
    'content 5',
    'content 8',
  ]);
  expect(named(ofFormat(ofTab(rows(), 'material'), 'image'))).toEqual(['content 7', 'content 8']);
});

it('shows the newest under their day, once each, and what has no time at the end', () => {
  expect(named(recentLines(rows(), 'all', new Date()))).toEqual([
    ...['今天', 'content 7', 'content 6', 'bank 4'],
    ...['昨天', 'course 2'],
    ...['3月10日', 'channel 9'],
    ...['3月2日', 'content 5'],
    ...['更早', 'content 8', 'bank 3'],
  ]);
  expect(named(recentLines(rows(), 'within_week', new Date()))).toEqual(['昨天', 'course 2']);
});

it('tells days apart by the calendar', () => {
  for (const [time, bucket, heading] of [
    [at(21), 'today', '一周内'],
    [at(20, 0), 'today', '今天'],
    [at(19, 23), 'within_week', '昨天'],
    [at(14, 1), 'within_week', '一周内'],
    [at(13, 23), 'within_two_weeks', '3月13日'],
    [new Date(2024, 11, 31).toISOString(), 'older', '2024年12月31日'],
    ['?', 'older', '更早'],
  ])
    expect([recentTimeBucketFromIso(time, new Date()), getDateGroupLabel(time, new Date())], time).toEqual([
      bucket,
      heading,
    ]);
});

it('counts what each filter would show', () => {
  const labels = (options: { label: string }[]) => options.map(({ label }) => label);
  expect(labels(formatOptions(rows()))).toEqual([
    '全部类型 8',
    '文件夹 1',
    '课程 1',
    '题库 2',
    'PDF 2',
    '图片 2',
  ]);
  expect(labels(timeOptions(rows(), new Date()))).toEqual([
    '全部时间 8',
    '今天 3',
    '一周内 1',
    '两周内 1',
    '更早 3',
  ]);
});

it('opens at the part that a screen asks for', () => {
  const open = (params: object) => shownFirst({ tab: '', kind: '', source_type: '', ...params });
  expect(open({})).toMatchObject({ view: 'recent', kind: 'all' });
  expect(open({ kind: 'bank' })).toMatchObject({ view: 'all', kind: 'bank', format: 'all' });
  expect(open({ kind: '?' })).toMatchObject({ view: 'all', kind: 'all' });
  expect(open({ tab: 'folders' })).toMatchObject({ view: 'all', kind: 'material', format: 'folder' });
  expect(open({ tab: 'bank', source_type: 'ai_generate' })).toMatchObject({ kind: 'bank', format: 'all' });
});
