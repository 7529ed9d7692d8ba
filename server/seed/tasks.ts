import { randomUUID } from 'node:crypto';
import { daysAgo } from '../clock';
import type { Context } from '../context';
import type { Content } from '../library/records';
import { BLURRED } from '../reading/reasons';
import { learnerOf } from './learner';

const secondsAt = (time: string) => Math.floor(Date.parse(time) / 1000);

/** How the learner's cards, questions and maps came to be; a photo out of focus gave nothing. */
export function seedTasks({ store }: Context) {
  const { id: user_id } = learnerOf(store);
  const countOf = ({ id: content_id, content_format }: Content) => {
    if (content_format === 'flashcard') return store.flashcards.count({ content_id });
    if (content_format === 'cloze') return store.clozeItems.count({ content_id });
    const bank = content_format === 'quiz' && store.banks.first({ content_id });
    return bank ? store.bankItems.count({ bank_id: bank.id }) : 1;
  };
  const begin = (title: string, task_type: string, days: number) => {
    const created_at = secondsAt(daysAgo(days));
    const began = { user_id, task_id: randomUUID(), params: {}, created_at, completed_at: created_at + 40 };
    return { ...began, title, task_type };
  };

  const made = store.contents.where({ user_id, source_type: 'ai_generate', deleted_at: null });
  for (const [place, content] of made.entries())
    store.tasks.add({
      ...begin(content.title, content.content_format, 13 - (12 * place) / made.length),
      status: 'completed',
      progress_text: '已完成',
      content_id: content.id,
      item_count: countOf(content),
    });
  store.tasks.add({
    ...begin('AI 答疑笔记', 'qa_explain', 0.8),
    status: 'failed',
    error: `${BLURRED}，或者把题目粘贴进来`,
  });
}
