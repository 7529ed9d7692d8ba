import { openPath } from '@/lib/navigation';
import { firstCharacters } from '@/lib/text';

export const FEEDBACK_SOURCE_QUESTION_PRACTICE = 'question_practice';
export const FEEDBACK_SOURCE_FLASHCARD_STUDY = 'flashcard_study';
export type StudyFeedbackSource =
  typeof FEEDBACK_SOURCE_QUESTION_PRACTICE | typeof FEEDBACK_SOURCE_FLASHCARD_STUDY;

/** Help and feedback for whoever is in the middle of studying; the draft tells where they stand. */
export const openStudyHelpFeedback = (scene: { feedbackSource: StudyFeedbackSource; draftBody?: string }) =>
  openPath('/my/study-help-feedback', {
    source: scene.feedbackSource,
    draft: firstCharacters(scene.draftBody?.trim() ?? '', 500) || undefined,
  });
