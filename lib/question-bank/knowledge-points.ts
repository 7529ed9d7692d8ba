import type { KnowledgeDistribution, KnowledgePointCount, PointsOfQuestions } from '@/lib/api/question-banks';
import { type Chapter, rolledUp } from './chapter-tree';

/** A chapter with the points that its own questions are about. */
export type PointsOfChapter = Chapter & PointsOfQuestions & { title: string; question_count: number };

export const chaptersOf = ({ groups }: KnowledgeDistribution): PointsOfChapter[] =>
  groups.map(({ group_id, group_title, ...group }) => ({ ...group, id: group_id, title: group_title }));

/** What the questions of each chapter and of all below it are about, the points asked most often first. */
export function pointsByChapter(chapters: PointsOfChapter[]) {
  const sums = rolledUp<PointsOfChapter, PointsOfQuestions>(
    chapters,
    (chapter) => chapter,
    (one, other) => ({
      knowledge_points: merged(one.knowledge_points, other.knowledge_points),
      no_knowledge_point_count: one.no_knowledge_point_count + other.no_knowledge_point_count,
    }),
  );
  return new Map(
    [...sums].map(([id, { knowledge_points, no_knowledge_point_count }]) => [
      id,
      {
        points: [...knowledge_points].sort((one, other) => other.question_count - one.question_count),
        /** A question about two points counts for both. */
        covered: knowledge_points.reduce((sum, { question_count }) => sum + question_count, 0),
        unmarked: no_knowledge_point_count,
      },
    ]),
  );
}

function merged(one: KnowledgePointCount[], other: KnowledgePointCount[]) {
  const points = new Map(one.map((point) => [point.id, point]));
  for (const point of other) {
    const before = points.get(point.id);
    const question_count = point.question_count + (before?.question_count ?? 0);
    points.set(point.id, { ...(before ?? point), question_count });
  }
  return [...points.values()];
}
