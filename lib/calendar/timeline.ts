import type { ScheduleEntry } from '@/lib/api/schedules';
import { WEEKDAYS } from '@/lib/days';
import { parseMinute, USUAL_MINUTES } from './times';

export const TIMELINE_HOUR_HEIGHT = 52;
const TIMELINE_MIN_EVENT_HEIGHT = 24;
const TIMELINE_COLUMN_GAP = 6;
const FREE_GAP_MIN_MINUTES = 45;
const DAY = 24 * 60;

export type TimelineEvent = ScheduleEntry & {
  startMinute: number;
  endMinute: number;
  /** Its place beside those that would lie over it, and how many places there are. */
  columnIndex: number;
  columnCount: number;
};

function minutesOf(entry: ScheduleEntry) {
  const start = parseMinute(entry.start_time);
  if (start === null) return null;
  const end = parseMinute(entry.end_time);
  return {
    start,
    end: end !== null && end > start ? end : start + (entry.estimated_duration || USUAL_MINUTES),
  };
}

const heightOf = (minutes: number) => (minutes / 60) * TIMELINE_HOUR_HEIGHT;
/** Between two that follow each other. */
const GAP = 2;
/** Until when nothing else can stand there: a short one is drawn larger, so that it can be read and pressed. */
const drawnUntil = ({ startMinute, endMinute }: TimelineEvent) =>
  Math.max(endMinute, startMinute + ((TIMELINE_MIN_EVENT_HEIGHT + GAP) / TIMELINE_HOUR_HEIGHT) * 60);

/** The entries that have a time, beside each other where one would lie over the other. */
export function buildTimelineEvents(entries: ScheduleEntry[]): TimelineEvent[] {
  const events = entries
    .flatMap((entry): TimelineEvent[] => {
      const time = minutesOf(entry);
      if (!time) return [];
      const endMinute = Math.max(Math.min(time.end, DAY), time.start + 1);
      return [
        {
          ...entry,
          startMinute: time.start,
          endMinute,
          columnIndex: 0,
          columnCount: 1,
        },
      ];
    })
    .sort((one, other) => one.startMinute - other.startMinute || one.endMinute - other.endMinute);

  let cluster: TimelineEvent[] = [];
  let reach = 0;
  const close = () => {
    const columnCount = Math.max(0, ...cluster.map(({ columnIndex }) => columnIndex)) + 1;
    for (const event of cluster) event.columnCount = columnCount;
    cluster = [];
  };
  for (const event of events) {
    if (event.startMinute >= reach) close();
    const taken = cluster.filter((one) => drawnUntil(one) > event.startMinute).map((one) => one.columnIndex);
    while (taken.includes(event.columnIndex)) event.columnIndex++;
    cluster.push(event);
    reach = Math.max(reach, drawnUntil(event));
  }
  close();
  return events;
}

/** Where an event stands in a lane of that width. */
export function placeOf(event: TimelineEvent, lane: number) {
  const { startMinute, endMinute, columnIndex, columnCount } = event;
  const width = (lane - TIMELINE_COLUMN_GAP * (columnCount - 1)) / columnCount;
  return {
    top: heightOf(startMinute) + 1,
    height: Math.max(heightOf(endMinute - startMinute) - GAP, TIMELINE_MIN_EVENT_HEIGHT),
    left: (width + TIMELINE_COLUMN_GAP) * columnIndex,
    width,
  };
}

/** Where the lane begins to be read: at the first event, though between five and eight. */
export const firstOffset = ([first]: TimelineEvent[]) =>
  heightOf(Math.min(8 * 60, Math.max(5 * 60, first?.startMinute ?? DAY)));

/** The pauses between entries that are long enough for something else. */
export function freeGaps(entries: ScheduleEntry[]) {
  const times = entries
    .flatMap((entry) => minutesOf(entry) ?? [])
    .sort((one, other) => one.start - other.start);
  return times.filter(({ start }, place) => {
    const before = times[place - 1];
    return before && start - before.end >= FREE_GAP_MIN_MINUTES;
  }).length;
}

const PICTURES: [RegExp, string][] = [
  [/[跑锻]|运动/, '🏃'],
  [/[餐早午晚]/, '☕'],
  [/睡|休息/, '🌙'],
];
export const emojiFor = (title: string) => PICTURES.find(([words]) => words.test(title))?.[1] ?? '📚';

/** "星期四 · 12月 17日" */
export const subtitleLine = (date: Date) =>
  `星期${WEEKDAYS[(date.getDay() + 6) % 7]} · ${date.getMonth() + 1}月 ${date.getDate()}日`;

/** What a day can look like, for one on which nothing stands yet. */
export const exampleDay = (scheduled_date: string) =>
  [
    { id: -1, title: '晨读 · 示例', start_time: '08:30', end_time: '09:15', color: '#34d399' },
    { id: -2, title: '专业课复习 · 示例', start_time: '14:00', end_time: '15:30', color: '#6366f1' },
    { id: -3, title: '慢跑 · 示例', start_time: '17:30', end_time: '18:10', color: '#f472b6' },
  ].map((entry): ScheduleEntry => ({ ...entry, scheduled_date, status: 'scheduled' }));
export const isExample = ({ id }: ScheduleEntry) => id < 0;

/** The device's time zone in three letters: "SHA" for Asia/Shanghai. */
export function tzAbbrev() {
  const zone = Intl.DateTimeFormat().resolvedOptions().timeZone ?? '';
  return zone.split('/').at(-1)?.slice(0, 3).toUpperCase() || 'LOCAL';
}
