import { getRecentQuestionPracticeSessionsForUser, practiceApi } from '@/lib/api/practice-sessions';
import { getQuestionBankGroupProgress, getQuestionBankReviewCounts } from '@/lib/api/question-banks';
import { studyRecordApi } from '@/lib/api/study-records';
import { getTestPaper } from '@/lib/api/test-papers';
import { reloadShown } from '@/lib/load';
import { REVIEWS } from './reviews';

const LOADS = [
  studyRecordApi.getOverview,
  studyRecordApi.getTimeline,
  practiceApi.latest,
  getQuestionBankGroupProgress.orThrow,
  getQuestionBankReviewCounts.orThrow,
  getRecentQuestionPracticeSessionsForUser.orThrow,
  getTestPaper,
  ...Object.values(REVIEWS).map(({ load }) => load),
];

/** Asks anew how far the learner has come and what there is to review, wherever that is shown by now. */
export const reloadPractised = () => LOADS.forEach(reloadShown);
