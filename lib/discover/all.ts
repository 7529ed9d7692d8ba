/*
 * Reads the public feed of one kind page after page into a single list, which matchesQuery then
 * narrows on the device without asking the server again.
 */
import { type DiscoverFeedItem, getDiscoverLearningFeed } from '@/lib/api/discover';
import { loadable } from '@/lib/api/loadable';
import { isFound } from './exam-names';

const PAGE = 80;
const MOST_PAGES = 200;

/** All that is public of a kind, to be looked through on the device. */
export const allDiscovered = loadable(
  'all that is public',
  async ({ kind }: { kind: string }, signal: AbortSignal) => {
    const found: DiscoverFeedItem[] = [];
    for (let page = 0; page < MOST_PAGES && !signal.aborted; page++) {
      const { items, has_more } = await getDiscoverLearningFeed({ kind, offset: page * PAGE, limit: PAGE });
      found.push(...items);
      // An empty page ends the loop too, whatever has_more says. At the limit, 200 pages of 80
      // make 16000 items.
      if (!has_more || !items.length) break;
    }
    return found;
  },
);

export const matchesQuery =
  (query: string) =>
  ({ title, category, category_name, subcategory_name, description, author_name }: DiscoverFeedItem) =>
    isFound(query, {
      named: [title, category, category_name, subcategory_name],
      told: [description, author_name],
    });
