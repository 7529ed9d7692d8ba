import { IconButton } from '@/components/ui';
import type { ScheduleEntry } from '@/lib/api/schedules';
import { titleOf } from '@/lib/calendar/month';
import { changeEntry } from '@/lib/calendar/targets';
import { usePalette } from '@/lib/theme/use-theme';

/** Stands over entries that a press opens. */
export const HOW_TO_CHANGE = '长按可修改或删除';

/** The same for whoever can't hold an entry, as with a keyboard. */
export function ChangeButton({ entry }: { entry: ScheduleEntry }) {
  const { mutedIcon } = usePalette();
  return (
    <IconButton
      icon="create-outline"
      label={`修改「${titleOf(entry)}」`}
      size={18}
      color={mutedIcon}
      onPress={() => changeEntry(entry)}
    />
  );
}
