import { getRecentQuestionPracticeSessionsForUser, practiceApi } from '@/lib/api/practice-sessions';
import { getQuestionBankGroupProgress, getQuestionBankReviewCounts } from '@/lib/api/question-banks';
import { reloadShown } from '@/lib/load';
import { REVIEWS } from './reviews';

const LOADS = [
  practiceApi.latest,
  getQuestionBankGroupProgress.orThrow,
  getQuestionBankReviewCounts.orThrow,
  getRecentQuestionPracticeSessionsForUser.orThrow,
  REVIEWS.wrong.load,
];

/** Asks anew how far the learner has come, wherever that is shown. */
export const reloadPractised = () => LOADS.forEach(reloadShown);
