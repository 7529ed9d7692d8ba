import { expect, it } from 'vitest';
import { getBuiltinAppVisual, getInstalledAppBadge, getInstalledAppIcon } from './looks';

it('knows the own tools by slug or by path', () => {
  expect(getBuiltinAppVisual({ slug: 'Builtin-Calendar' })?.variant).toBe('calendar');
  expect(
    getBuiltinAppVisual({ slug: 'qa_assistant', miniprogram_path: '/builtin/files?tab=all' })?.icon,
  ).toBe('folder-open-outline');
  expect(getBuiltinAppVisual({ miniprogram_path: '/builtin/Calendar' })).toBeNull();
  expect(getBuiltinAppVisual({})).toBeNull();
});

it('marks apps from outside', () => {
  const badges = [
    { miniprogram_path: '/builtin/files', url: 'https://host' },
    { miniprogram_path: '/pages/x' },
    { nav_mode: 'webview' },
    {},
  ].map((app) => getInstalledAppBadge(app)?.label);
  expect(badges).toEqual([undefined, '内容', 'H5', undefined]);
  expect(getInstalledAppIcon('课程日历')).toBe('calendar-clear-outline');
});
