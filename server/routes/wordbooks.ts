/*
 * Answers requests about word books. The handlers read the user, the path and the query, leave the
 * work to `words` and wrap what it returns. Where a path names a book, `words.book` turns its id
 * into the book first, and joining, grouping, drawing and listing all work on that result.
 */
import type { WordbookBook, WordbookCard, WordbookGroup } from '@/lib/api/wordbooks';
import type { Context } from '../context';

type Cards = { cards: WordbookCard[] };
type Groups = { groups: WordbookGroup[]; word_count: number; studied_distinct: number };

const MOST_DRAWN = 100;
const MOST_WORDS = 8000;

export function wordbookRoutes({ route, words }: Context) {
  route('GET /study/wordbook/mine')<{ books: WordbookBook[] }>(({ user }) => ({ books: words.mine(user) }));
  route('POST /study/wordbook/{content_id}/join')(({ user, params }) => {
    words.join(user, words.book(user, params.content_id));
    return { success: true };
  });
  route('GET /study/wordbook/{content_id}/groups')<Groups>(({ user, params }) =>
    words.groups(user, words.book(user, params.content_id)),
  );
  // With `||` an `n` of 0 gets the default of 24 cards too, just as a missing one does.
  route('GET /study/wordbook/{content_id}/today')<Cards>(({ user, params, query }) => ({
    cards: words.draw(user, words.book(user, params.content_id), query.count('n', MOST_DRAWN) || 24),
  }));
  route('GET /study/wordbook/{content_id}/dictate')<Cards>(({ user, params, query }) => ({
    cards: words.draw(user, words.book(user, params.content_id), query.count('n', MOST_DRAWN) || 12),
  }));
  route('GET /study/wordbook/{content_id}/words')<Cards>(({ user, params, query }) => {
    const { limit, offset } = query.slice(MOST_WORDS, MOST_WORDS);
    // The list is read whole and cut afterwards: offset 50 with limit 20 gives the cards at 50 to
    // 69, and an offset past the end gives none.
    const all = words.words(words.book(user, params.content_id), query.id('group_id'));
    return { cards: all.slice(offset, offset + limit) };
  });
  route('GET /study/wordbook/word/{card_id}')<{ card: WordbookCard }>(({ user, params }) => ({
    card: words.word(user, params.card_id),
  }));
}
