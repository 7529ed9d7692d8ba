import { type Channel, channelsApi } from '@/lib/api/channels';
import { courseApi } from '@/lib/api/courses';
import { type DiscoverFeedItem, getDiscoverLearningFeed } from '@/lib/api/discover';
import { loadable } from '@/lib/api/loadable';
import { excludeMarketCourseIdsFromMyCourses } from '@/lib/courses/market';
import type { ReportTarget } from '@/lib/hidden-content';
import type { DiscoverKind } from './categories';

const PAGE = 20;
const MOST_OWN = 100;

type Asked = { kind: DiscoverKind; category_key: string; viewer: number | null; cursor?: string | null };
type Answer = { items: DiscoverFeedItem[]; next_cursor: string | null };

/** Ids of the courses that the viewer has, or has joined; there is no need to discover them. */
export const coursesOfViewer = async (viewer: number | null | undefined) =>
  excludeMarketCourseIdsFromMyCourses(
    viewer ? await courseApi.listCourses({ limit: MOST_OWN, include_public: false }) : [],
  );

const asItem = (channel: Channel): DiscoverFeedItem => ({
  kind: 'channel',
  id: channel.id,
  title: channel.title,
  description: channel.description,
  channel_episode_count: channel.episode_count,
  channel_subscriber_count: channel.subscriber_count ?? 0,
  channel_item_count: channel.item_count,
  channel_last_episode_at: channel.last_episode_at ?? null,
  channel_is_owner: channel.is_owner,
});

/** What is public of a kind and category, page by page, without what the viewer has already. */
export const discoverFeed = loadable(
  'discover feed',
  async ({ kind, category_key, viewer, cursor }: Asked, signal: AbortSignal): Promise<Answer> => {
    if (kind === 'channel') {
      const page = await channelsApi.discover({ limit: PAGE, category_key, cursor: cursor || undefined });
      return { items: page.items.map(asItem), next_cursor: page.next_cursor ?? null };
    }
    const hasCourses = kind === 'all' || kind === 'course';
    const hidden = hasCourses ? coursesOfViewer(viewer) : new Set<number>();
    // A page of nothing but the viewer's own is no end.
    for (let offset = Number(cursor) || 0; ; offset += PAGE) {
      const [{ items, has_more }, own] = await Promise.all([
        getDiscoverLearningFeed({ kind, category_key, offset, limit: PAGE }),
        hidden,
      ]);
      const kept = items.filter(
        (item) => !(item.kind === 'course' && own.has(item.id)) && item.kind !== 'channel',
      );
      if (kept.length || !has_more || signal.aborted)
        return { items: kept, next_cursor: has_more ? String(offset + PAGE) : null };
    }
  },
);

/** What a report names each kind of thing; decks and folders can't be reported. */
const REPORTED: { [Kind in DiscoverFeedItem['kind']]?: ReportTarget['targetType'] } = {
  course: 'course',
  bank: 'question_bank',
  channel: 'channel',
};
export const reportedAs = ({ kind }: DiscoverFeedItem) => REPORTED[kind];

/** A course and a bank may have the same id. */
export const keyOf = ({ kind, id }: Pick<DiscoverFeedItem, 'kind' | 'id'>) => `${kind} ${id}`;

/** What was published meanwhile moves the rest on, so that a thing can come twice. */
export const onceEach = (items: DiscoverFeedItem[]) =>
  [...new Map(items.toReversed().map((item) => [keyOf(item), item])).values()].reverse();
