import { deleteTestPaper, type TestPaper } from '@/lib/api/test-papers';
import { useRemoving } from '@/lib/use-removing';

const STATUSES: Record<string, { label: string; color: string; fill: string }> = {
  published: { label: '已发布', color: '#047857', fill: '#d1fae5' },
  archived: { label: '已归档', color: '#475569', fill: '#f1f5f9' },
};
const DRAFT = { label: '草稿', color: '#b45309', fill: '#fef3c7' };
export const paperStatus = ({ status }: TestPaper) => STATUSES[status ?? ''] ?? DRAFT;

/** "20 题 · 100 分 · 90 分钟" */
export const paperFacts = (
  { question_count, total_score, duration_minutes }: TestPaper,
  total = `${total_score} 分`,
) =>
  [`${question_count} 题`, total, duration_minutes ? `${duration_minutes} 分钟` : '']
    .filter(Boolean)
    .join(' · ');

/** Takes a paper away, after asking. */
export const useDeletePaper = ({ id, title }: TestPaper, onDeleted: () => void) =>
  useRemoving(
    {
      title: '删除试卷',
      message: `确认删除「${title}」？`,
      remove: () => deleteTestPaper({ paper_id: id }),
      otherwise: '请稍后再试',
    },
    onDeleted,
  );
