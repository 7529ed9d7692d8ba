import { beforeEach, expect, test, vi } from 'vitest';
import { openPath, openWebPage } from '@/lib/navigation';
import { openApp } from './open-app';

vi.mock('@/lib/navigation', () => ({ openPath: vi.fn(), openWebPage: vi.fn() }));
beforeEach(() => {
  vi.clearAllMocks();
});

const url = 'https://a.example';
const files = { title: '文件', miniprogram_path: '/builtin/files?tab=all', url, nav_mode: 'webview' };
test.each([
  ['its screen', files, 'screen', '/files'],
  ['its page', files, 'page', url],
  [
    'the planner',
    { title: '', slug: ' study_planner_assistant', url, nav_mode: 'webview' },
    'page',
    '/study-plan-board',
  ],
  ['the calendar', { title: '考试日历', url }, 'screen', '/calendar'],
  ['a calendar of the web', { title: '考试日历', url, nav_mode: 'webview' }, 'screen', url],
  ['nothing', { title: '' }, 'page', undefined],
] as const)('opens %s', (_, app, first, opened) => {
  openApp(app, first);
  const [path] = vi.mocked(openPath).mock.lastCall ?? [];
  const [page] = vi.mocked(openWebPage).mock.lastCall ?? [];
  expect(path ?? page?.url).toBe(opened);
});
