/*
 * Holds the loads that depend on what the learner has studied or marked, and passes each to
 * `reloadShown`. Another load of that sort has to join the list, or this call won't ask for it
 * anew.
 */
import { courseApi, getCourseNode, getCourseNodes } from '@/lib/api/courses';
import { studyRecordApi } from '@/lib/api/study-records';
import { wordbookApi } from '@/lib/api/wordbooks';
import { unknownFlashcards, unknownInDeck } from '@/lib/flashcards/marked-cards';
import { reloadShown } from '@/lib/load';
import { wordbook } from '@/lib/words/book';

const LOADS = [
  studyRecordApi.getOverview,
  studyRecordApi.getTimeline,
  studyRecordApi.getFlashcardGroupProgress,
  unknownFlashcards,
  unknownInDeck,
  courseApi.getCourse,
  getCourseNode,
  getCourseNodes,
  wordbookApi.wordbookMine,
  wordbook,
];

/** Asks anew what the learner knows and has studied, wherever that is shown. */
export const reloadStudied = () => LOADS.forEach(reloadShown);
