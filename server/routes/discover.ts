/*
 * Lets people browse the catalogue without an account, by category or as a feed.
 */
import type { DiscoverCategory, DiscoverFeedItem } from '@/lib/api/discover';
import type { Context } from '../context';

/** What is public, for everybody to look through. */
export function discoverRoutes({ route, catalogue }: Context) {
  route.open('GET /learning/discover/categories')<{ items: DiscoverCategory[] }>(() => ({
    items: catalogue.categories(),
  }));
  route.open('GET /learning/discover/feed')<{ items: DiscoverFeedItem[]; has_more: boolean }>(
    ({ user, query, origin }) => {
      const found = catalogue.find(query.text('kind') ?? '', query.text('category_key') ?? '');
      const { offset, limit } = query.slice(20);
      // Entries are shown for this page only. With 45 found, offset 20 and limit 20, 45 is more
      // than 40, so has_more is true.
      return {
        items: found.slice(offset, offset + limit).map(({ show }) => show(user, origin)),
        has_more: found.length > offset + limit,
      };
    },
  );
}
