import type { Page } from './api/call';
import { type ChangelogDay, type ChangelogItem, changelogApi } from './api/changelog';
import { loadable } from './api/loadable';
import { daysAfter, formatDateKeyLocal, parseIsoLocal } from './days';

/** A note with the day that it stands under. */
type DatedNote = { day: Omit<ChangelogDay, 'items'>; note: ChangelogItem };

/** The notes one by one: a page may end within a day. */
export const getNotes = loadable(
  'release notes',
  async (slice: { limit?: number; offset?: number }): Promise<Page<DatedNote>> => {
    const { days, total_entries } = await changelogApi.getGrouped(slice);
    const items = days.flatMap(({ items, ...day }) => items.map((note) => ({ day, note })));
    return { items, total: total_entries };
  },
);

/** The days of notes, each note once however the pages were cut. */
export function daysOf(notes: DatedNote[]): ChangelogDay[] {
  const days = new Map<string, ChangelogDay>();
  for (const { day, note } of notes) {
    const known = days.get(day.date_iso) ?? { ...day, items: [] };
    if (!known.items.some(({ id }) => id === note.id)) known.items.push(note);
    days.set(day.date_iso, known);
  }
  return [...days.values()].sort((one, other) => other.date_iso.localeCompare(one.date_iso));
}

const DOTS: Record<string, string> = {
  new: '#0ea5e9',
  fix: '#f59e0b',
  notice: '#8b5cf6',
  offline: '#9ca3af',
};
export const typeDotColor = (type: string) => DOTS[type] ?? '#10b981';

export const LEVEL_COLORS = ['#ebedf0', '#c6e48b', '#7bc96f', '#239a3b', '#196127'];
/** How much a day has seen, from 0 to 4. */
export const levelOf = (count: number) => [1, 2, 4, 6].filter((least) => count >= least).length;

const SHORTEST = 14;
const LONGEST = 365;
const DAY = 24 * 3600_000;

type Heatmap = Awaited<ReturnType<typeof changelogApi.getHeatmap>>;

/** Every day since the first note, though not for longer than a year, with how many came out on it. */
export function buildHeatmap(heatmap: Heatmap | undefined, now: Date) {
  const counts = new Map<string, number>();
  for (const { date_iso, count } of heatmap?.cells ?? [])
    counts.set(date_iso, (counts.get(date_iso) ?? 0) + count);
  const today = daysAfter(now, 0);
  const earliest = parseIsoLocal(heatmap?.earliest_date_iso);
  const span = earliest ? Math.round((today.getTime() - earliest.getTime()) / DAY) + 1 : 0;
  const length = Math.min(LONGEST, Math.max(SHORTEST, span));
  const days = Array.from({ length }, (_, place) => {
    const date = daysAfter(today, place - length + 1);
    const key = formatDateKeyLocal(date);
    return { key, date, count: counts.get(key) ?? 0 };
  });
  return { days, earliest: earliest && formatDateKeyLocal(earliest) };
}
export type HeatDay = ReturnType<typeof buildHeatmap>['days'][number];

/** Columns of seven from Sunday on, with nothing where the window hasn't begun or has ended. */
export function weeksOf(days: HeatDay[]) {
  const places: (HeatDay | null)[] = [...Array(days[0]?.date.getDay() ?? 0).fill(null), ...days];
  while (places.length % 7) places.push(null);
  const weeks = Array.from({ length: places.length / 7 }, (_, week) => places.slice(week * 7, week * 7 + 7));
  let last = -1;
  return weeks.map((week) => {
    const first = week.find(Boolean) ?? null;
    const month = first?.date.getMonth() ?? last;
    const label = month === last ? '' : `${month + 1}月`;
    last = month;
    return { key: first?.key ?? '', label, days: week };
  });
}
