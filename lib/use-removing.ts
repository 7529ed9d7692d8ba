import { confirm } from './platform/dialog';
import type { Removal } from './removal';
import { useBusy } from './use-busy';

/** Takes a thing out of its list once the learner is sure. */
export const useRemoving = (
  { title, message, yes = '删除', remove, failed = '删除失败', otherwise }: Omit<Removal, 'icon' | 'label'>,
  onRemoved?: () => unknown,
) =>
  useBusy(
    async () => {
      if (!(await confirm(title, message, { yes, destructive: true }))) return;
      await remove();
      await onRemoved?.();
    },
    { failed, otherwise },
  );
