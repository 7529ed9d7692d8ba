import type { ExamCalendarEvent } from '@/lib/api/exam-calendar';

/** What a step of an exam is called, and which of the colours it has. */
const KINDS: Record<string, { label: string; bucket: ExamBucket }> = {
  register_start: { label: '报名开始', bucket: 'register_open' },
  register_end: { label: '报名截止', bucket: 'register_close' },
  payment_deadline: { label: '缴费截止', bucket: 'register_close' },
  admission_card: { label: '准考证打印', bucket: 'other' },
  written_exam: { label: '笔试', bucket: 'exam' },
  interview: { label: '面试', bucket: 'exam' },
  score_release: { label: '出分', bucket: 'score' },
  announcement: { label: '公告', bucket: 'other' },
  other: { label: '其他', bucket: 'other' },
};

export const EXAM_BUCKETS = {
  register_open: { color: '#3b82f6', label: '报名开始' },
  register_close: { color: '#f59e0b', label: '报名截止' },
  exam: { color: '#ef4444', label: '考试' },
  score: { color: '#22c55e', label: '出分' },
  other: { color: '#94a3b8', label: '公告' },
};
export type ExamBucket = keyof typeof EXAM_BUCKETS;

export const examKindLabel = (kind: string) => KINDS[kind]?.label ?? kind;
export const bucket = (kind: string): ExamBucket => KINDS[kind]?.bucket ?? 'other';

/** Where a channel's announcement is read, which the calendar names by the ids below 0. */
export function announcementOf({ series_code, series_id, milestone_id, detail_id }: ExamCalendarEvent) {
  const isWhole = series_id < 0 && milestone_id < 0 && Number(detail_id) > 0;
  if (!series_code?.startsWith('channel:') || !isWhole) return null;
  return { id: -series_id, itemId: -milestone_id, batchId: Number(detail_id) };
}
