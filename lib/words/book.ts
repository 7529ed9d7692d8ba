import { loadable } from '@/lib/api/loadable';
import { wordbookApi } from '@/lib/api/wordbooks';

/** Whoever opens a book has it among theirs. */
export const wordbook = loadable('a book of words', async (params: { content_id: number }) => {
  await wordbookApi.wordbookJoin(params);
  return wordbookApi.wordbookGroups(params);
});

/** A longer word is written smaller, or it would run out of its card. */
export const LONGEST_LARGE = 11;
