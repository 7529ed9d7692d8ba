// @vitest-environment node
import { expect, test, vi } from 'vitest';
import type { GenerateTask } from '@/lib/api/generation';
import type { bilibiliApi, mediaSingleApi } from '@/lib/api/media';
import { testServer } from '../test';

type Answer<Call extends (...params: never[]) => Promise<unknown>> = Awaited<ReturnType<Call>>;
const { signIn, store } = await testServer({ stepSeconds: 0.01 });
const { ask } = await signIn();
const soon = (check: () => Promise<void>) => vi.waitFor(check, 50_000);

const VIDEO = 'https://www.bilibili.com/video/BV1dZ4y1c7Lt?p=2';
const lessonsOf = (course_id = 0) =>
  store.courseNodes.where({ course_id }, { by: 'sort_order' }).map(({ video }) => [video?.bvid, video?.page]);

test('the chosen parts of a video become lessons in their order, a collection one for each video', async () => {
  const chosen = { url: VIDEO, selected_cids: [3, 1] };
  const parts = await ask<Answer<typeof bilibiliApi.importCourse>>(
    'POST /learning/bilibili/import-course',
    chosen,
  );
  expect(lessonsOf(parts.body.course_id)).toEqual([
    ['BV1dZ4y1c7Lt', 3],
    ['BV1dZ4y1c7Lt', 1],
  ]);
  const whole = 'POST /learning/bilibili/import-collection';
  const row = await ask<Answer<typeof bilibiliApi.importCollection>>(whole, { url: 'BV1fG4y1R7ke' });
  expect(lessonsOf(row.body.course_id)).toHaveLength(2);
  expect((await ask(whole, { url: VIDEO })).body).toMatchObject({ success: false });
  expect((await ask('POST /learning/bilibili/parse', { url: 'BV1xx411c7mD' })).body).toMatchObject({
    success: false,
  });
});

test('questions on a podcast wait for its words, and fail with them', async () => {
  const url = 'https://www.xiaoyuzhoufm.com/episode/6578f0c2a1d94e0b7c3e51aa';
  const begin = async () =>
    (
      await ask<Answer<typeof mediaSingleApi.importSingleContent>>(
        'POST /learning/media/import-single-content',
        { url },
      )
    ).body;
  const taskOf = async (id?: string | null) =>
    (await ask<GenerateTask>(`GET /study/generate/tasks/${id}`)).body;

  const made = await begin();
  await soon(async () =>
    expect(await taskOf(made.question_study_task_id)).toMatchObject({ status: 'completed', error: null }),
  );
  const stopped = await begin();
  await ask(`POST /study/generate/tasks/${stopped.audio_fetch_task_id}/cancel`);
  await soon(async () => expect((await taskOf(stopped.question_study_task_id)).status).toBe('failed'));
});
