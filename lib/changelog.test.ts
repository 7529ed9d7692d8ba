/*
 * Runs the release-note helpers on fixed dates and small inputs. The heatmap reaches back from the
 * NOW it is given, so the results don't hang on the day of the run, and weeksOf gets the days that
 * buildHeatmap made.
 */
import { expect, test } from 'vitest';
import { buildHeatmap, daysOf, levelOf, weeksOf } from './changelog';

const NOW = new Date(2026, 2, 4, 12);
const heatmap = (earliest_date_iso: string | null, cells = [{ date_iso: '2026-03-04', count: 2 }]) => ({
  cells,
  earliest_date_iso,
  total_entries: 2,
});

test.each([
  [undefined, 14],
  [heatmap('2026-03-01'), 14],
  [heatmap('2025-11-25'), 100],
  [heatmap('2024-01-01'), 365],
  [heatmap('2026-3-1'), 14],
])('the heatmap of %j shows %i days up to today', (given, length) => {
  // From 2025-11-25 lie 99 days, and today makes 100; shorter spans rise to 14, longer ones stop
  // at 365.
  const { days } = buildHeatmap(given, NOW);
  expect([days.length, days.at(-1)?.key]).toEqual([length, '2026-03-04']);
});

test('weeks begin on Sundays, and months are named where they begin', () => {
  const weeks = weeksOf(buildHeatmap(undefined, NOW).days);
  expect(weeks.map(({ label }) => label)).toEqual(['2月', '', '3月']);
  // The 14 days begin on Thursday 2026-02-19, so Sunday to Wednesday stay empty.
  expect(weeks[0]?.days.slice(0, 4)).toEqual([null, null, null, null]);
  expect([-1, 0, 1, 2, 3, 4, 5, 6].map(levelOf)).toEqual([0, 0, 1, 2, 2, 3, 3, 4]);
});

test('a day that two pages share stands once, with each note once', () => {
  const day = (date_iso: string) => ({ date_iso, date_display: date_iso, weekday_zh: '' });
  const note = (id: number) => ({ id, entry_type: 'fix' as const, title: '' });
  const notes = [
    { day: day('2026-03-04'), note: note(9) },
    { day: day('2026-03-03'), note: note(8) },
    { day: day('2026-03-03'), note: note(8) },
    { day: day('2026-03-03'), note: note(7) },
  ];
  expect(daysOf(notes).map(({ items }) => items.map(({ id }) => id))).toEqual([[9], [8, 7]]);
});
