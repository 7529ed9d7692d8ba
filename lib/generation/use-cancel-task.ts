import type { GenerateTask } from '@/lib/api/generation';
import { alert, confirm } from '@/lib/platform/dialog';
import { useBusy } from '@/lib/use-busy';
import { generateTasksStore } from './tasks';

/** Ends a task when the learner is sure, and says so when that can't be. */
export function useCancelTask({ task_id, title }: GenerateTask) {
  const { busy, run: cancel } = useBusy(async () => {
    const sure = await confirm('取消任务', `确定要取消「${title}」吗？`, {
      yes: '确定取消',
      no: '再想想',
      destructive: true,
    });
    if (!sure) return;
    try {
      const refusal = await generateTasksStore.cancel(task_id);
      if (refusal !== null) alert('提示', refusal);
    } catch {
      alert('错误', '取消失败，请稍后重试');
    }
  });
  return { busy, cancel };
}
