import type { Flashcard } from '@/lib/api/study-items';
import { studyRecordApi } from '@/lib/api/study-records';
import { toTheEnd, useLoad } from '@/lib/load';
import { logger } from '@/lib/logger';
import { clip } from '@/lib/text';
import { useBusy } from '@/lib/use-busy';

/** Every card that the learner has starred, the newest star first. */
export const allStudyFavorites = toTheEnd(studyRecordApi.listStudyFavorites);

const TITLE_LENGTH = 30;

/**
 * The learner's stars: `favoriteMap` leads from a card to its star's id, in one deck or in all. A star turns once the
 * server has turned it, one at a time; a failure leaves it as it was, and is told.
 */
export function useFlashcardStars(contentId?: number | null) {
  const load = useLoad(allStudyFavorites, { item_type: 'flashcard', content_id: contentId ?? undefined });
  const favoriteMap = new Map(load.data?.map(({ item_id, id }) => [item_id, id]));

  async function turn(card: Pick<Flashcard, 'id' | 'front'>, deck: number, course_id: number | null) {
    const favorite_id = favoriteMap.get(card.id);
    if (favorite_id) {
      await studyRecordApi.removeStudyFavorite({ favorite_id });
      await load.change((stars) => stars.filter(({ id }) => id !== favorite_id));
      return;
    }
    const star = await studyRecordApi.addStudyFavorite({
      item_type: 'flashcard',
      item_id: card.id,
      content_id: deck,
      course_id,
      title: clip(card.front, TITLE_LENGTH),
    });
    await load.change((stars) => [star, ...stars]);
  }

  const { busy: favoriteBusy, run: toggleFavorite } = useBusy(
    async (card: Pick<Flashcard, 'id' | 'front'>, deck: number, courseId: number | null = null) => {
      try {
        await turn(card, deck, courseId);
      } catch (error) {
        logger.warn('[Flashcards] 收藏失败:', error);
        // It may have been turned elsewhere meanwhile.
        load.reload();
        throw error;
      }
    },
  );
  return { load, favoriteMap, favoriteBusy, toggleFavorite };
}
