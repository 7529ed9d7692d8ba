import { loadable } from '@/lib/api/loadable';
import { type Flashcard, studyItemApi } from '@/lib/api/study-items';
import { studyRecordApi } from '@/lib/api/study-records';
import { grouped } from '@/lib/grouped';
import { isWithdrawn, readToTheEnd } from '@/lib/load';

/** A card that bears a mark of the learner's, and the deck that holds it. */
export type MarkedCard = Flashcard & { markId: number; contentId: number; contentTitle: string };
export type FlashcardContentGroup = { contentId: number; title: string; count: number };

/** In one deck, or in all. */
type Where = { content_id?: number };
type Mark = { id: number; flashcard_id: number; content_id?: number | null };

export const starredFlashcards = loadable('starred flashcards', async (where: Where, signal: AbortSignal) => {
  const wanted = { ...where, item_type: 'flashcard' as const };
  const stars = await readToTheEnd(studyRecordApi.listStudyFavorites, wanted, signal);
  return withCards(stars.map(({ item_id, ...star }) => ({ ...star, flashcard_id: item_id })));
});

export const unknownFlashcards = loadable('unknown flashcards', async (where: Where, signal: AbortSignal) =>
  withCards(await readToTheEnd(studyRecordApi.getUnknownFlashcards, where, signal)),
);

/** A card that has gone, or whose deck can't be had, is left out. */
async function withCards(marks: Mark[]): Promise<MarkedCard[]> {
  const ids = new Set(marks.flatMap(({ content_id }) => content_id || []));
  const asked = [...ids].map((content_id) => studyItemApi.getFlashcards({ content_id }));
  const answers = await Promise.allSettled(asked);
  const decks = answers.flatMap((answer) => (answer.status === 'fulfilled' ? answer.value : []));
  // A deck may have gone, with its cards; any other failure hides cards that are there.
  const failure = answers.find((answer) => answer.status === 'rejected' && !isWithdrawn(answer.reason));
  if (!decks.length && failure) await Promise.all(asked);
  const found = new Map(
    decks.flatMap(({ content, cards }) => cards.map((card) => [card.id, { card, title: content.title }])),
  );
  return marks.flatMap(({ id: markId, flashcard_id, content_id: contentId }) => {
    const { card, title } = found.get(flashcard_id) ?? {};
    return card && contentId
      ? { ...card, markId, contentId, contentTitle: nameOfDeck(contentId, title) }
      : [];
  });
}

export const nameOfDeck = (contentId: number, title?: string) => title?.trim() || `内容 ${contentId}`;

/** The decks that hold the cards, those with the most of them first. */
export const groupByContent = (cards: MarkedCard[]): FlashcardContentGroup[] =>
  [...grouped(cards, ({ contentId }) => contentId)]
    .map(([contentId, inside]) => ({
      contentId,
      title: inside[0]?.contentTitle ?? '',
      count: inside.length,
    }))
    .sort((one, other) => other.count - one.count);
