import type { QuestionTypeStat } from '@/lib/api/question-banks';
import { QUESTION_TYPES, questionPoints, questionTypeLabel } from '@/lib/practice/questions';

/** What a mock exam asks of one type of question. */
export type MockTypeRow = { key: string; label: string; available: number; count: number; score: number };

const ORDER = Object.keys(QUESTION_TYPES);
const USUAL_COUNT = 10;
const placeOf = (type: string) => (ORDER.includes(type) ? ORDER.indexOf(type) : ORDER.length);

/** In the usual order; types that the app doesn't know come last, those with the most questions first. */
export const mockRows = (stats: QuestionTypeStat[]): MockTypeRow[] =>
  stats
    .filter(({ count }) => count > 0)
    .sort(
      (one, other) => placeOf(one.question_type) - placeOf(other.question_type) || other.count - one.count,
    )
    .map(({ question_type: key, count: available }) => ({
      key,
      label: questionTypeLabel(key),
      available,
      count: Math.min(USUAL_COUNT, available),
      score: questionPoints(key),
    }));

export const EXAM_MINUTES = [15, 30, 45, 60, 90, 120];

/** A minute and a half for each question, in steps of five. */
export const minutesFor = (questions: number) => Math.max(5, Math.ceil((questions * 1.5) / 5) * 5);

const toCents = (points: number) => Math.round(points * 100) / 100;
export const pointsOf = (rows: MockTypeRow[]) =>
  toCents(rows.reduce((sum, { count, score }) => sum + count * score, 0));
export const passMarkOf = (points: number) => toCents(points * 0.6);
