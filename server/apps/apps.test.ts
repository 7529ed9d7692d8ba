// @vitest-environment node
import { expect, test } from 'vitest';
import type { MarketApp } from '@/lib/api/apps';
import { resolveMiniProgramRoute } from '@/lib/launchers/mini-apps';
import { openApps } from './apps';

test('every app has a screen to open, and the assistant its chat', () => {
  const apps: MarketApp[] = openApps({} as Parameters<typeof openApps>[0]).market();
  const lost = apps.filter(({ miniprogram_path, slug }) => !resolveMiniProgramRoute(miniprogram_path, slug));
  expect(lost.map(({ slug }) => slug)).toEqual(['home_assistant']);
});
