/*
 * Ties each place of study to a few searches of the help and merges their results into one short
 * list. The searches run side by side, but the order of the queries, not of the answers, decides
 * the order of the articles.
 */
import type { HelpArticleSummary } from '@/lib/api/help';
import { helpApi } from '@/lib/api/help';
import { loadable } from '@/lib/api/loadable';
import {
  FEEDBACK_SOURCE_FLASHCARD_STUDY,
  FEEDBACK_SOURCE_QUESTION_PRACTICE,
  type StudyFeedbackSource,
} from '@/lib/launchers/study-help';

/** What whoever is studying is likely to look for. */
export const SCENES: Record<StudyFeedbackSource, { title: string; hint: string; queries: string[] }> = {
  [FEEDBACK_SOURCE_QUESTION_PRACTICE]: {
    title: '与做题、题库相关',
    hint: '根据你正在题库练习，为你检索帮助文档（可继续用上方搜索）',
    queries: ['题库', '练习', '听题', '背题'],
  },
  [FEEDBACK_SOURCE_FLASHCARD_STUDY]: {
    title: '与闪卡、记忆相关',
    hint: '根据你正在学习闪卡，为你检索帮助文档',
    queries: ['闪卡', '记忆', '复习'],
  },
};
/**
 * Looks at own keys only, so a source such as 'toString' gives null too.
 */
export const sceneOf = (source: string) =>
  Object.hasOwn(SCENES, source) ? (source as StudyFeedbackSource) : null;

const MOST = 12;

/** Each article once, where it was found first. */
export const mergeHelpArticleResults = (lists: HelpArticleSummary[][], most = MOST) => {
  // A Map keeps the order of insertion, so the articles of earlier lists come first. The cut comes
  // after the repeats are gone and so counts different articles.
  const found = new Map<number, HelpArticleSummary>();
  for (const article of lists.flat()) if (!found.has(article.id)) found.set(article.id, article);
  return [...found.values()].slice(0, most);
};

/** A search that fails adds nothing to the others. */
export const searchScene = loadable('help on a scene', async ({ scene }: { scene: StudyFeedbackSource }) =>
  mergeHelpArticleResults(await Promise.all(SCENES[scene].queries.map((q) => helpApi.search.quietly({ q })))),
);
