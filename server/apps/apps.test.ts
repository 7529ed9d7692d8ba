// @vitest-environment node
import { expect, test } from 'vitest';
import type { InstalledApp, MarketApp } from '@/lib/api/apps';
import { resolveMiniProgramRoute } from '@/lib/launchers/mini-apps';
import { testServer } from '../test';
import { openApps } from './apps';

test('every app has a screen to open, and the assistant its chat', () => {
  const apps: MarketApp[] = openApps({} as Parameters<typeof openApps>[0]).market();
  const lost = apps.filter(({ miniprogram_path, slug }) => !resolveMiniProgramRoute(miniprogram_path, slug));
  expect(lost.map(({ slug }) => slug)).toEqual(['home_assistant']);
});

test('what was added last comes first', async () => {
  const { signIn } = await testServer();
  const { ask } = await signIn();
  const own = async () =>
    (await ask<{ apps: InstalledApp[] }>('GET /apps/installed')).body.apps.map(({ title }) => title);
  const usual = await own();
  for (const id of [10, 6]) await ask(`POST /apps/${id}/install`);
  expect(await own()).toEqual(['学习规划', '背单词', ...usual]);
  await ask('DELETE /apps/6/install');
  await ask('DELETE /apps/1/install');
  await ask('POST /apps/1/install');
  expect(await own()).toEqual(['我的文件', '背单词', ...usual.filter((title) => title !== '我的文件')]);
});
