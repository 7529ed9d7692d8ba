import { useState } from 'react';
import { getQuestionItemsFavoritesStatus, toggleQuestionItemFavorite } from '@/lib/api/question-banks';
import { isAwaited, useLoad } from '@/lib/load';
import { reloadPractised } from '@/lib/question-bank/practised';
import { signedInFirst } from '@/lib/sign-in/signed-in-first';
import { useBusy } from '@/lib/use-busy';
import type { Round } from './round';

const ASKED_AT_ONCE = 200;

/** Whether the question shown is a favourite, once that is known. The star turns once the server has turned it. */
export function useStar(bank_id: number, { items, currentIndex }: Pick<Round, 'items' | 'currentIndex'>) {
  const item_id = items[currentIndex]?.id;
  const from = currentIndex - (currentIndex % ASKED_AT_ONCE);
  const item_ids = items.slice(from, from + ASKED_AT_ONCE).flatMap((item) => item?.id ?? []);
  const stars = useLoad(getQuestionItemsFavoritesStatus.orThrow, { bank_id, item_ids });
  const [turned, setTurned] = useState<Record<number, boolean>>({});
  const known = stars.data && item_id ? stars.data[item_id] != null : undefined;
  const currentItemFavorited = turned[item_id ?? 0] ?? known;

  const { busy, run: onToggleFavorite } = useBusy(async () => {
    if (!item_id || !(await signedInFirst('请先登录', '登录后可收藏题目'))) return;
    const turn = (is: boolean) => setTurned((now) => ({ ...now, [item_id]: is }));
    if (currentItemFavorited === undefined) {
      const found = await getQuestionItemsFavoritesStatus.orThrow({ bank_id, item_ids: [item_id] });
      if (found[item_id] != null) return turn(true);
    }
    const wanted = { bank_id, item_id, is_favorited: !currentItemFavorited };
    const { is_favorited } = await toggleQuestionItemFavorite.orThrow(wanted);
    turn(is_favorited);
    reloadPractised();
  });
  return { currentItemFavorited, favoriteBusy: busy || isAwaited(stars), onToggleFavorite };
}
