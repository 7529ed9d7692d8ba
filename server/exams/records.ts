import type { Records, Stored } from '../records';

export type ExamFollow = Stored & { user_id: number; series_id: number };

export const examCollections = ({ collection }: Records) => ({
  examFollows: collection<ExamFollow>('exam_follows', ['user_id', 'series_id']),
});
