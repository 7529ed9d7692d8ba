import { QaAskForm } from '@/components/question-bank/QaAskForm';
import { generateTasksStore } from '@/lib/generation/tasks';
import { alert } from '@/lib/platform/dialog';

/** Has a question explained that the learner pastes or photographs. */
export const QuestionCard = () => (
  <QaAskForm
    variant="full"
    source="ai_tab"
    generateTitle="AI 答疑笔记"
    onAsyncTaskCreated={() => {
      generateTasksStore.poll();
      alert('任务已创建', '答疑笔记正在后台生成，完成后可前往查看');
    }}
  />
);
