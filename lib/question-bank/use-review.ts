import { useRef } from 'react';
import {
  getQuestionBank,
  getQuestionBankReviewCounts,
  type QuestionBank,
  toggleQuestionItemFavorite,
} from '@/lib/api/question-banks';
import { type ChangeableLoad, isWithdrawn, type Load, reloadShown, useLoad } from '@/lib/load';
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
export function useReviewOfBank(
  review: Pick<Review, 'count'>,
  id: number | null,
  otherwise = ([first]: ReviewedBank[]) => first,
): Load<{ banks: ReviewedBank[]; bank?: QuestionBank }> {
  const { data: banks, ...load } = useReviewedBanks(review);
  const own = banks?.find((bank) => bank.id === id);
  const other = useLoad(getQuestionBank.orThrow, banks !== undefined && !own && id && { bank_id: id });
  if (!banks) return { ...load, data: undefined };
  if (!id || isWithdrawn(other.error)) return { ...load, data: { banks, bank: own ?? otherwise(banks) } };
  const bank = own ?? other.data;
  return { ...other, data: bank && { banks, bank } };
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
    change: questions.change,
  };
}

/** Turns the star of a question at once, and back with a word where the server refuses. */
export function useStarToggle(bank_id: number, change: ChangeableLoad<ReviewedQuestion[]>['change']) {
  const turning = useRef(new Set<number>());
  return async ({ id: item_id, isStarred }: ReviewedQuestion) => {
    if (turning.current.has(item_id)) return;
    turning.current.add(item_id);
    const put = (isStarred?: boolean) =>
      change((questions) =>
        questions.map((question) => (question.id === item_id ? { ...question, isStarred } : question)),
      );
    await put(!isStarred);
    try {
      const wanted = { bank_id, item_id, is_favorited: !isStarred };
      const { is_favorited } = await toggleQuestionItemFavorite.orThrow(wanted);
      await put(is_favorited);
      reloadShown(getQuestionBankReviewCounts.orThrow);
    } catch {
      await put(isStarred);
      alert('操作失败', '收藏状态更新失败，请稍后重试');
    }
    turning.current.delete(item_id);
  };
}
