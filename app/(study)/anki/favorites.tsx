import { MarkedCards } from '@/components/flashcards/MarkedCards';
import { MarkedDecks } from '@/components/flashcards/MarkedDecks';
import { UsualLook } from '@/components/flashcards/UsualLook';
import { studyRecordApi } from '@/lib/api/study-records';
import { CARD_MARKS } from '@/lib/flashcards/card-marks';
import type { MarkedCard } from '@/lib/flashcards/marked-cards';
import { useMarkedCards } from '@/lib/flashcards/use-marked-cards';
import { logger } from '@/lib/logger';
import { useLoneIdParam } from '@/lib/route-params';

const mark = CARD_MARKS.favorite;

export default function FlashcardFavoritesPage() {
  const contentId = useLoneIdParam('contentId');
  return (
    <UsualLook>{contentId ? <StarredCards contentId={contentId} /> : <MarkedDecks mark={mark} />}</UsualLook>
  );
}

function StarredCards({ contentId }: { contentId: number }) {
  const load = useMarkedCards(mark.inDeck, contentId);
  async function remove({ markId: favorite_id }: MarkedCard) {
    try {
      await studyRecordApi.removeStudyFavorite({ favorite_id });
      await load.change((cards) => cards.filter(({ markId }) => markId !== favorite_id));
    } catch (error) {
      logger.warn('[Flashcards] 取消收藏失败:', error);
      // It may have been taken away elsewhere meanwhile; else it stays, to be pressed again.
      load.reload();
    }
  }
  return (
    <MarkedCards mark={mark} contentId={contentId} load={load} stars={{ isStarred: () => true, remove }} />
  );
}
