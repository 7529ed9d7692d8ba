import { useRef } from 'react';
import {
  getQuestionBank,
  getQuestionBankReviewCounts,
  getQuestionItemsFavoritesStatus,
  type QuestionBank,
  toggleQuestionItemFavorite,
} from '@/lib/api/question-banks';
import { type Load, useLoad } from '@/lib/load';
import { alert } from '@/lib/platform/dialog';
import { allMyBanks } from './my-banks';
import { groupPaths, type Review, type ReviewedQuestion } from './reviews';

export type ReviewedBank = QuestionBank & { marked: number };

/** The learner's banks with how much there is to review in each. */
export function useReviewedBanks({ count }: Pick<Review, 'count'>): Load<ReviewedBank[]> {
  const banks = useLoad(allMyBanks, {});
  const ids = banks.data?.map(({ id }) => id);
  const counts = useLoad(getQuestionBankReviewCounts.orThrow, ids !== undefined && { bank_ids: ids });
  return {
    data:
      banks.data &&
      counts.data &&
      banks.data.map((bank) => ({ ...bank, marked: counts.data?.[bank.id]?.[count] ?? 0 })),
    error: banks.error ?? counts.error,
    reload: () => Promise.all([banks.reload(), counts.reload()]),
  };
}

/** Those in which there is something, the most first. */
export const fullestFirst = (banks: ReviewedBank[]) =>
  banks.filter(({ marked }) => marked).sort((one, other) => other.marked - one.marked);

/** The bank that was asked for, also one of somebody else's; `otherwise` where there is no such bank. */
export function useChosenBank(banks: ReviewedBank[], id: number | null, otherwise = banks[0]) {
  const own = banks.find((bank) => bank.id === id);
  const other = useLoad(getQuestionBank.orThrow, id && !own && { bank_id: id });
  if (!id || own) return { bank: own ?? otherwise, isWaiting: false };
  return {
    bank: other.data ?? (other.error ? otherwise : undefined),
    isWaiting: !other.data && !other.error,
  };
}

/** What there is to review in a bank, and where its chapters stand. */
export function useReviewed({ load }: Pick<Review, 'load'>, bank_id: number) {
  const questions = useLoad(load, { bank_id });
  const paths = useLoad(groupPaths, { bank_id });
  return {
    data:
      questions.data && (paths.data || paths.error)
        ? { questions: questions.data, paths: paths.data ?? new Map<number, string>() }
        : undefined,
    error: questions.error,
    reload: () => Promise.all([questions.reload(), paths.reload()]),
  };
}

/** Which of the questions are starred. A star turns at once, and back with a word where the server refuses. */
export function useQuestionStars(bank_id: number, questions: ReviewedQuestion[]) {
  const item_ids = questions.map(({ item }) => item.id);
  const stars = useLoad(
    getQuestionItemsFavoritesStatus.orThrow,
    item_ids.length > 0 && { bank_id, item_ids },
  );
  const turning = useRef(new Set<number>());
  const put = (item_id: number, star: number | null) =>
    stars.change((known) => ({ ...known, [item_id]: star }));
  return {
    /** Undefined until it is known. */
    isStarred: (id: number) => (stars.data ? stars.data[id] != null : undefined),
    async toggle(item_id: number) {
      if (turning.current.has(item_id)) return;
      turning.current.add(item_id);
      const before = stars.data?.[item_id] ?? null;
      await put(item_id, before === null ? -1 : null);
      try {
        const { is_favorited, favorite_id } = await toggleQuestionItemFavorite.orThrow({ bank_id, item_id });
        await put(item_id, is_favorited ? (favorite_id ?? -1) : null);
      } catch {
        await put(item_id, before);
        alert('操作失败', '收藏状态更新失败，请稍后重试');
      }
      turning.current.delete(item_id);
    },
  };
}
