import type { ChatCard } from '../records';
import type { Turn } from '../turn';

/** What somebody says who was last offered this, if anything. */
export function turnAfter(proposed: ChatCard | undefined, said: Partial<Turn>) {
  const cards = proposed ? [proposed] : [];
  const offered = { proposed, isOfProposed: !!proposed, offers: cards, standing: cards, shown: [], done: [] };
  return {
    user: { id: 1 },
    elsewhere: () => [],
    talk: [],
    files: [],
    ...offered,
    ...said,
  } as unknown as Turn;
}
