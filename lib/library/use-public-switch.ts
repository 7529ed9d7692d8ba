import { useState } from 'react';
import type { StudyFolder } from '@/lib/api/library';
import { studyApi } from '@/lib/api/study';
import { alertError } from '@/lib/platform/dialog';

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
  const [saving, setSaving] = useState(false);
  const isOrdinary = !folder?.sub_type || folder.sub_type === 'normal';
  return {
    value: folder?.is_public ?? false,
    saving,
    disabled: !folder || !isOrdinary,
    warning: isOrdinary ? null : '该类型文件夹不支持在学习广场公开',
    async onChange(is_public) {
      if (!folder) return;
      setSaving(true);
      await studyApi
        .setFolderDiscoverVisibility({ folder_id: folder.id, is_public })
        .then(onChanged, (error) => alertError('操作失败', error));
      setSaving(false);
    },
  };
}
