// @vitest-environment node
import { expect, test } from 'vitest';
import type { ExamCalendarDay, ExamCalendarEvent } from '@/lib/api/exam-calendar';
import type { ScheduleEntry } from '@/lib/api/schedules';
import { testServer } from '../test';

const { signIn } = await testServer();

test('a marked day has something on it, and what is followed shows where it is asked for', async () => {
  const { ask } = await signIn();
  const month = async (include: string) =>
    (await ask<{ days: ExamCalendarDay[] }>(`GET /exam-calendar/month?year=2026&month=12&include=${include}`))
      .body.days;
  const days = await month('standardized');
  expect(days.length).toBeGreaterThan(0);
  for (const { date } of days) {
    const { events } = (await ask<{ events: ExamCalendarEvent[] }>(`GET /exam-calendar/day?date=${date}`))
      .body;
    expect(events.length).toBeGreaterThan(0);
  }
  expect(await month('followed')).toEqual([]);
  await ask('POST /exam-calendar/standardized/follow/2');
  expect((await month('followed')).map(({ date }) => date)).toEqual(['2026-12-12']);
  expect((await ask('POST /exam-calendar/standardized/follow/99')).status).toBe(404);

  // A Saturday again, and as yet a guess.
  const { body } = await ask('GET /exam-calendar/day?date=2027-12-11&include=followed');
  expect(body).toMatchObject({ events: [{ kind: 'written_exam', is_confirmed: false }] });
});

test('the page of a month tells of all days on it, also of those in the next year', async () => {
  const { ask } = await signIn();
  const days = ['2026-11-29', '2026-11-30', '2027-01-03', '2027-01-04'];
  for (const scheduled_date of days)
    await ask('POST /schedules/schedules', { title: '复习', scheduled_date });
  const page = await ask<ScheduleEntry[]>('GET /schedules/schedules/month?year=2026&month=12');
  expect(page.body.map(({ scheduled_date }) => scheduled_date)).toEqual(['2026-11-30', '2027-01-03']);
});
