/*
 * Shares a question bank as a poster with a mini program code, asking first when the bank isn't
 * public.
 */
import type { QuestionBank } from '@/lib/api/question-banks';
import { confirm } from '@/lib/platform/dialog';
import { shareWithMiniprogramQr } from '@/lib/share-poster/share';
import { tracker } from '@/lib/tracking/tracker';

export async function shareQuestionBank({
  id,
  title,
  description,
  question_count,
  creator_nickname,
  is_public,
}: QuestionBank) {
  const question = '拿到海报的人，登录后都能打开这个题库来练习。';
  // Declining ends it here, before the click is tracked. A public bank skips the question.
  if (!is_public && !(await confirm('分享题库', question, { yes: '分享' }))) return;
  tracker.trackClick('share', { source: 'question_bank', bank_id: id, title });
  // Empty texts and a count of 0 become undefined rather than being passed on.
  await shareWithMiniprogramQr({
    kind: 'bank',
    targetId: id,
    sourceTag: 'app-share-bank',
    title: title || '题库',
    description: description || undefined,
    meta: question_count ? `${question_count} 题` : undefined,
    authorName: creator_nickname || undefined,
  });
}
