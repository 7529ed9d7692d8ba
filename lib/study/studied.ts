import { courseApi, getCourseNode, getCourseNodes } from '@/lib/api/courses';
import { studyRecordApi } from '@/lib/api/study-records';
import { unknownFlashcards } from '@/lib/flashcards/marked-cards';
import { reloadShown } from '@/lib/load';

const LOADS = [
  studyRecordApi.getFlashcardGroupProgress,
  unknownFlashcards,
  courseApi.getCourse,
  getCourseNode,
  getCourseNodes,
];

/** Asks anew what the learner knows and has studied, wherever that is shown. */
export const reloadStudied = () => LOADS.forEach(reloadShown);
