/*
 * Answers for a log of releases: entries grouped by day, counts for each day, the newest entry
 * with an unread count, and a mark of how far a user has read. Days are reckoned in Chinese time.
 * The unread count compares release ids with the stored mark, so it relies on newer releases
 * having higher ids.
 */
import type {
  ChangelogDay,
  ChangelogHeatmap,
  ChangelogItem,
  GroupedChangelog,
  LatestChange,
} from '@/lib/api/changelog';
import { dayText, inChina } from '../china-time';
import type { Context } from '../context';
import { refuse } from '../refusal';
import type { Shown } from '../shown';
import type { User } from '../store';
import type { Release } from '../support/records';

const TYPE_LABELS = { new: '新增', fix: '修复', notice: '公告', offline: '下线', other: '更新' };
const WEEKDAYS = ['周日', '周一', '周二', '周三', '周四', '周五', '周六'];

const shown = ({ published_at, ...release }: Release): Shown<ChangelogItem> => ({
  ...release,
  type_label_zh: TYPE_LABELS[release.entry_type],
  time_hhmm: inChina(published_at).clock,
});

export function changelogRoutes({ route, store: { releases, readMarks } }: Context) {
  const newestFirst = { by: 'published_at', newest: true } as const;
  const markOf = (user: User) => readMarks.first({ user_id: user.id });

  route.open('GET /changelog')<GroupedChangelog>(({ query }) => {
    const days = new Map<string, ChangelogDay>();
    // The page is cut by releases, not by days, so a day can be split and turn up again on the
    // next page with the same date_iso.
    for (const release of releases.where({}, { ...newestFirst, ...query.slice(80) })) {
      const { day } = inChina(release.published_at);
      // A plain date is parsed as midnight UTC, hence getUTCDay; getDay would depend on the
      // server's time zone. 2024-05-01 gives 3, which is 周三.
      const weekday_zh = WEEKDAYS[new Date(day).getUTCDay()] ?? '';
      const date_display = dayText(release.published_at);
      const known = days.get(day) ?? { date_iso: day, date_display, weekday_zh, items: [] };
      known.items.push(shown(release));
      days.set(day, known);
    }
    return { days: [...days.values()], total_entries: releases.count({}) };
  });

  route.open('GET /changelog/heatmap')<ChangelogHeatmap>(() => {
    const counts = new Map<string, number>();
    // Oldest first matters here: the Map keeps the order of insertion, and the first cell is
    // reported as the earliest date.
    for (const { published_at } of releases.where({}, { by: 'published_at' })) {
      const { day } = inChina(published_at);
      counts.set(day, (counts.get(day) ?? 0) + 1);
    }
    const cells = [...counts].map(([date_iso, count]) => ({ date_iso, count }));
    return { cells, earliest_date_iso: cells[0]?.date_iso ?? null, total_entries: releases.count({}) };
  });

  route.open('GET /changelog/latest')<LatestChange>(({ user }) => {
    const [latest] = releases.where({}, { newest: true, limit: 1 });
    // Without a user there is no mark either, and nothing counts as new. With a mark at 7 and
    // releases 6, 7 and 8, one is unread.
    const mark = user && markOf(user);
    // What came before the learner did isn't new to them.
    const isNew = ({ id, published_at }: Release) =>
      mark ? id > mark.last_read_id : Boolean(user && published_at > user.created_at);
    return { latest: latest ? shown(latest) : null, unread_count: releases.where({}).filter(isNew).length };
  });

  route.open('POST /changelog/mark-read')(({ user, body }) => {
    const last_read_id = body.id('last_read_id') ?? refuse(400, '缺少更新日志编号');
    // Visitors without an account get a success too, though nothing is stored for them.
    if (!user) return { success: true };
    const mark = markOf(user);
    // The mark moves forward only. With 9 stored, a late request for 7 changes nothing.
    if (!mark) readMarks.add({ user_id: user.id, last_read_id });
    else if (last_read_id > mark.last_read_id) readMarks.change(mark.id, { last_read_id });
    return { success: true };
  });
}
