import type { QuestionBank } from '@/lib/api/question-banks';
import { shareWithMiniprogramQr } from '@/lib/share-poster/share';
import { tracker } from '@/lib/tracking/tracker';

export function shareQuestionBank({
  id,
  title,
  description,
  question_count,
  creator_nickname,
}: QuestionBank) {
  tracker.trackClick('share', { source: 'question_bank', bank_id: id, title });
  return shareWithMiniprogramQr({
    kind: 'bank',
    targetId: id,
    sourceTag: 'app-share-bank',
    title: title || '题库',
    description: description || undefined,
    meta: question_count ? `${question_count} 题` : undefined,
    authorName: creator_nickname || undefined,
  });
}
