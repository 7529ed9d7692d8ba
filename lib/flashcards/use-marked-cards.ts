import type { Loadable } from '@/lib/api/loadable';
import { useVisible } from '@/lib/hidden-content';
import { useLoad } from '@/lib/load';

/** What is marked in one deck, or in all, but for the cards that the learner has hidden. */
export function useMarkedCards<Marked extends { id: number }>(
  read: Loadable<{ content_id?: number }, Marked[]>,
  contentId?: number,
) {
  const visible = useVisible();
  const load = useLoad(read, { content_id: contentId });
  return { ...load, data: load.data && visible(load.data, 'flashcard') };
}
