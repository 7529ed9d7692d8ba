/*
 * Lists the cards a learner has starred or doesn't know, either as bare marks or joined with the
 * cards themselves. Both kinds of mark are read to the last page and brought into one shape, which
 * can then be counted by deck without fetching a card. The deck variants build on the same loaders
 * and fetch the deck only when it has a mark.
 */
import { type Loadable, loadable } from '@/lib/api/loadable';
import { type Flashcard, studyItemApi } from '@/lib/api/study-items';
import { studyRecordApi } from '@/lib/api/study-records';
import { grouped } from '@/lib/grouped';
import { readToTheEnd } from '@/lib/load';

/** Which card bears a mark of the learner's, and the deck that holds it. */
export type MarkOnCard = { id: number; markId: number; contentId: number; contentTitle: string };
export type MarkedCard = Flashcard & MarkOnCard;
export type FlashcardContentGroup = { contentId: number; title: string; count: number };

/** In one deck, or in all. */
type Where = { content_id?: number };
type Mark = { id: number; flashcard_id: number; content_id?: number | null; content_title?: string };

/**
 * A mark without a deck is dropped, since nothing could group it or fetch its card.
 */
const marksOn = (marks: Mark[]) =>
  marks.flatMap(({ id: markId, flashcard_id: id, content_id: contentId, content_title }): MarkOnCard[] =>
    contentId ? [{ id, markId, contentId, contentTitle: nameOfDeck(contentId, content_title) }] : [],
  );

export const starredFlashcards = loadable('starred flashcards', async (where: Where, signal: AbortSignal) => {
  const wanted = { ...where, item_type: 'flashcard' as const };
  const stars = await readToTheEnd(studyRecordApi.listStudyFavorites, wanted, signal);
  // A star names its card `item_id`, an unknown mark `flashcard_id`; the star is renamed to fit.
  return marksOn(stars.map(({ item_id, ...star }) => ({ ...star, flashcard_id: item_id })));
});

export const unknownFlashcards = loadable('unknown flashcards', async (where: Where, signal: AbortSignal) =>
  marksOn(await readToTheEnd(studyRecordApi.getUnknownFlashcards, where, signal)),
);

/** The same marks in one deck, with their cards. */
const withCards = (marks: Loadable<Where, MarkOnCard[]>) =>
  loadable(`${marks.loads} of a deck`, async (where: Where, signal: AbortSignal): Promise<MarkedCard[]> => {
    const inside = await marks(where, signal);
    const [first] = inside;
    if (!first) return [];
    // The deck is taken from the first mark, so `where` has to name a single one: cards of further
    // decks would not be found.
    const { cards } = await studyItemApi.getFlashcards({ content_id: first.contentId });
    const found = new Map(cards.map((card) => [card.id, card]));
    return inside.flatMap((mark) => {
      const card = found.get(mark.id);
      // Keeps the order of the marks, not of the deck, and leaves out a mark whose card is gone.
      return card ? [{ ...card, ...mark }] : [];
    });
  });
export const starredInDeck = withCards(starredFlashcards);
export const unknownInDeck = withCards(unknownFlashcards);

/**
 * A title of spaces trims to an empty string, which `||` replaces as well: deck 2 becomes "内容 2".
 */
export const nameOfDeck = (contentId: number, title?: string) => title?.trim() || `内容 ${contentId}`;

/** The decks that hold the cards, those with the most of them first. */
export const groupByContent = (cards: MarkOnCard[]): FlashcardContentGroup[] =>
  [...grouped(cards, ({ contentId }) => contentId)]
    .map(([contentId, inside]) => ({
      contentId,
      title: inside[0]?.contentTitle ?? '',
      count: inside.length,
    }))
    .sort((one, other) => other.count - one.count);
