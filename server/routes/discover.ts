import type { Channel } from '@/lib/api/channels';
import type { DiscoverCategory, DiscoverFeedItem } from '@/lib/api/discover';
import type { Context } from '../context';

/** What is public, for everybody to look through. */
export function discoverRoutes({ route, catalogue, channels }: Context) {
  route.open('GET /learning/discover/categories')<{ items: DiscoverCategory[] }>(() => ({
    items: catalogue.categories(),
  }));
  route.open('GET /learning/discover/feed')<{ items: DiscoverFeedItem[]; has_more: boolean }>(
    ({ user, query, origin }) => {
      const found = catalogue.find(query.text('kind') ?? '', query.text('category_key') ?? '');
      const { offset, limit } = query.slice(20);
      return {
        items: found.slice(offset, offset + limit).map(({ show }) => show(user, origin)),
        has_more: found.length > offset + limit,
      };
    },
  );
  /** The cursor is the last one seen. */
  route.open('GET /channels/discover')<{ items: Channel[]; next_cursor: string | null }>(
    ({ user, query, origin }) => {
      const isAbout = catalogue.isAbout(query.text('category_key') ?? '');
      const { limit } = query.slice(20);
      const last = Number(query.text('cursor')) || Number.POSITIVE_INFINITY;
      const found = channels
        .market(query.text('keyword'))
        .filter(({ id, title, description }) => id < last && isAbout({ about: `${title} ${description}` }));
      const page = found.slice(0, limit);
      const next = found.length > limit ? String(page.at(-1)?.id) : null;
      return { items: channels.listed(page, user, origin), next_cursor: next };
    },
  );
}
