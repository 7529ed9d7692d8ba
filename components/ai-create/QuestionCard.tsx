import { QaAskForm } from '@/components/question-bank/QaAskForm';
import { progressOf, TASK_TYPES } from '@/lib/generation/task-types';
import { generateTasksStore } from '@/lib/generation/tasks';
import { alert } from '@/lib/platform/dialog';

const TITLE = 'AI 答疑笔记';

/** Has a question explained that the learner pastes or photographs. */
export const QuestionCard = () => (
  <QaAskForm
    variant="full"
    source="ai_tab"
    generateTitle={TITLE}
    onAsyncTaskCreated={({ task_id }) => {
      const progress_text = progressOf(TASK_TYPES.qa_explain);
      generateTasksStore.addOptimistic({ task_id, task_type: 'qa_explain', title: TITLE, progress_text });
      alert('任务已创建', '答疑笔记正在后台生成，完成后可前往查看');
    }}
  />
);
