import { practiceApi } from '@/lib/api/practice-sessions';
import {
  getQuestionBank,
  getQuestionBankGroupProgress,
  getQuestionBankGroups,
  getQuestionBankReviewCounts,
} from '@/lib/api/question-banks';
import { beside, useLoad } from '@/lib/load';

/** A bank with its chapters, and what the learner has done in it. */
export function useQuestionBank(bank_id: number | null) {
  const asked = bank_id && { bank_id };
  const bank = useLoad(getQuestionBank.orThrow, asked);
  const chapters = useLoad(getQuestionBankGroups.orThrow, asked);
  const progress = useLoad(getQuestionBankGroupProgress.orThrow, asked);
  const latest = useLoad(practiceApi.latest, asked);
  const reviews = useLoad(getQuestionBankReviewCounts.orThrow, bank_id && { bank_ids: [bank_id] });
  const content = {
    data: bank.data && chapters.data && { bank: bank.data, tree: chapters.data },
    error: bank.error ?? chapters.error,
    reload: () => Promise.all([bank.reload(), chapters.reload()]),
  };
  return {
    content: beside(content, progress, latest, reviews),
    progress,
    /** The round that the learner is in the middle of. */
    live: latest.data?.session,
    reviewCounts: reviews.data?.[String(bank_id)],
  };
}
