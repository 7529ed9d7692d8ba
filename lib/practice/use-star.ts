import { useState } from 'react';
import { getQuestionItemsFavoritesStatus, toggleQuestionItemFavorite } from '@/lib/api/question-banks';
import { useLoad } from '@/lib/load';
import { reloadPractised } from '@/lib/question-bank/practised';
import { signedInFirst } from '@/lib/sign-in/signed-in-first';
import { useBusy } from '@/lib/use-busy';
import type { Round } from './round';

const ASKED_AT_ONCE = 200;

/** Whether the question shown is a favourite. The star turns once the server has turned it. */
export function useStar(bank_id: number, { items, currentIndex }: Pick<Round, 'items' | 'currentIndex'>) {
  const item_id = items[currentIndex]?.id;
  const from = currentIndex - (currentIndex % ASKED_AT_ONCE);
  const item_ids = items.slice(from, from + ASKED_AT_ONCE).flatMap((item) => item?.id ?? []);
  const stars = useLoad(getQuestionItemsFavoritesStatus.orThrow, { bank_id, item_ids });
  const [turned, setTurned] = useState<Record<number, boolean>>({});
  const { run: onToggleFavorite } = useBusy(async () => {
    if (!item_id || !(await signedInFirst('请先登录', '登录后可收藏题目'))) return;
    const { is_favorited } = await toggleQuestionItemFavorite.orThrow({ bank_id, item_id });
    setTurned((now) => ({ ...now, [item_id]: is_favorited }));
    reloadPractised();
  });
  const currentItemFavorited = item_id ? (turned[item_id] ?? stars.data?.[item_id] != null) : false;
  return { currentItemFavorited, onToggleFavorite };
}
