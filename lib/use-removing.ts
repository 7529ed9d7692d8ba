import { confirm } from './platform/dialog';
import type { Removal } from './removal';
import { useBusy } from './use-busy';

/** Takes a thing out of its list once the learner is sure. */
export const useRemoving = (
  { title, message, yes, remove, failed }: Omit<Removal, 'icon' | 'label'>,
  onRemoved?: () => void,
) =>
  useBusy(
    async () => {
      if (!(await confirm(title, message, { yes, destructive: true }))) return;
      await remove();
      onRemoved?.();
    },
    { failed, otherwise: failed },
  );
