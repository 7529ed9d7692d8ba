import type { StudyFolder } from '@/lib/api/library';
import { studyApi } from '@/lib/api/study';
import { useBusy } from '@/lib/use-busy';

export type FolderPublicSwitch = {
  value: boolean;
  saving: boolean;
  disabled: boolean;
  /** Why it can't be turned on. */
  warning: string | null;
  onChange: (isPublic: boolean) => void;
};

/**
 * Whether a folder stands on the discover plaza, which only ordinary ones can. `onChanged` is given the folder as
 * the server has it then.
 */
export function usePublicSwitch(
  folder: StudyFolder | undefined,
  onChanged: (folder: StudyFolder) => void,
): FolderPublicSwitch {
  const { busy: saving, run: onChange } = useBusy(async (is_public: boolean) => {
    if (folder) onChanged(await studyApi.setFolderDiscoverVisibility({ folder_id: folder.id, is_public }));
  });
  const isOrdinary = !folder?.sub_type || folder.sub_type === 'normal';
  return {
    value: folder?.is_public ?? false,
    saving,
    disabled: !folder || !isOrdinary,
    warning: isOrdinary ? null : '该类型文件夹不支持在学习广场公开',
    onChange,
  };
}
