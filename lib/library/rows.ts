import type { Channel } from '@/lib/api/channels';
import type { Course } from '@/lib/api/courses';
import type { ContentItem, StudyFolder } from '@/lib/api/library';
import type { QuestionBank } from '@/lib/api/question-banks';
import { countsOf } from '@/lib/counts';
import { grouped } from '@/lib/grouped';
import { calendarDiffDays, monthDay, parseBackendTime } from '@/lib/time';
import { FORMATS, resolvedFormatKey } from './formats';

type Records = {
  folder: StudyFolder;
  course: Course;
  bank: QuestionBank;
  channel: Channel;
  content: ContentItem;
};
type RowKind = keyof Records;
export type RowOf<One extends RowKind> = {
  [Each in RowKind]: {
    kind: Each;
    id: number;
    /** What the type filter knows it by. Channels stand outside of that. */
    format: string;
    time: number | null;
    data: Records[Each];
  };
}[One];
export type LibraryRow = RowOf<RowKind>;

export type KindTab = 'all' | 'channel' | 'course' | 'bank' | 'material';
type Facts<Data> = {
  rank: number;
  tab: KindTab;
  format: (data: Data) => string;
  time?: (data: Data) => string | null | undefined;
};

/** What the library holds. Its whole list shows the kinds by their rank. */
const KINDS: { [Each in RowKind]: Facts<Records[Each]> } = {
  folder: { rank: 0, tab: 'material', format: () => 'folder', time: (folder) => folder.created_at },
  course: {
    rank: 1,
    tab: 'course',
    format: () => 'course',
    time: (course) => course.last_activity_at || course.created_at,
  },
  bank: { rank: 2, tab: 'bank', format: () => 'quiz', time: (bank) => bank.created_at },
  channel: { rank: 3, tab: 'channel', format: () => '', time: (channel) => channel.last_episode_at },
  content: { rank: 4, tab: 'material', format: resolvedFormatKey, time: (content) => content.created_at },
};

export function rowsOf<One extends RowKind>(kind: One, records: Records[One][]) {
  const { format, time } = KINDS[kind];
  return records.map((data) => ({
    kind,
    id: data.id,
    format: format(data),
    time: parseBackendTime(time?.(data)).getTime() || null,
    data,
  })) as LibraryRow[];
}

export const isOnTab = (kind: RowKind, tab: KindTab) => tab === 'all' || KINDS[kind].tab === tab;
export const ofTab = (rows: LibraryRow[], tab: KindTab) => rows.filter(({ kind }) => isOnTab(kind, tab));

const newestFirst = (one: LibraryRow, other: LibraryRow) =>
  (other.time ?? 0) - (one.time ?? 0) || other.id - one.id;

export const sortAllTabRowsWithPinnedKinds = (rows: LibraryRow[]) =>
  [...rows].sort((one, other) => KINDS[one.kind].rank - KINDS[other.kind].rank || newestFirst(one, other));

export const ofFormat = (rows: LibraryRow[], format: string) =>
  format === 'all' ? rows : rows.filter((row) => row.format === format || row.kind === 'channel');

export const RECENT_TIME_LABELS = {
  today: '今天',
  within_week: '一周内',
  within_two_weeks: '两周内',
  older: '更早',
};

export function recentTimeBucketFromIso(time: unknown, now: Date): keyof typeof RECENT_TIME_LABELS {
  const days = calendarDiffDays(time, now);
  if (days < 1) return 'today';
  if (days < 7) return 'within_week';
  return days < 14 ? 'within_two_weeks' : 'older';
}

export function getDateGroupLabel(time: unknown, now: Date) {
  const days = calendarDiffDays(time, now);
  if (days === Number.POSITIVE_INFINITY) return RECENT_TIME_LABELS.older;
  if (days === 0) return '今天';
  if (days === 1) return '昨天';
  if (days < 7) return '一周内';
  const date = parseBackendTime(time);
  const year = date.getFullYear();
  return `${year === now.getFullYear() ? '' : `${year}年`}${monthDay(date)}`;
}

/** What was last at hand, without the folders, each day under its heading. */
export function recentLines(rows: LibraryRow[], bucket: string, now: Date): (LibraryRow | string)[] {
  const recent = rows.filter(
    ({ kind, time }) =>
      kind !== 'folder' && (bucket === 'all' || recentTimeBucketFromIso(time, now) === bucket),
  );
  return [...grouped(recent.sort(newestFirst), ({ time }) => getDateGroupLabel(time, now))].flat(2);
}

export type FilterOption = { value: string; label: string };

/** Each value that occurs with the number of its rows, in the order of the labels. */
export function countedOptions(
  values: string[],
  all: string,
  labels: Record<string, string>,
): FilterOption[] {
  const counts = countsOf(values);
  const known = Object.keys(labels).filter((value) => counts.has(value));
  const others = [...counts.keys()].filter((value) => !(value in labels)).sort();
  return [
    { value: 'all', label: `${all} ${values.length}` },
    ...[...known, ...others].map((value) => ({
      value,
      label: `${labels[value] ?? value} ${counts.get(value)}`,
    })),
  ];
}

const FORMAT_LABELS = Object.fromEntries(Object.entries(FORMATS).map(([key, { label }]) => [key, label]));

export const formatOptions = (rows: LibraryRow[]) =>
  countedOptions(
    rows.filter(({ kind }) => kind !== 'channel').map(({ format }) => format),
    '全部类型',
    FORMAT_LABELS,
  );

export const timeOptions = (rows: LibraryRow[], now: Date) =>
  countedOptions(
    rows.filter(({ kind }) => kind !== 'folder').map(({ time }) => recentTimeBucketFromIso(time, now)),
    '全部时间',
    RECENT_TIME_LABELS,
  );
