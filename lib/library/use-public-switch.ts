import type { StudyFolder } from '@/lib/api/library';
import { studyApi } from '@/lib/api/study';
import { useBusy } from '@/lib/use-busy';

export type FolderPublicSwitch = {
  value: boolean;
  /** Who can see it. */
  status: string;
  saving: boolean;
  disabled: boolean;
  /** Why it can't be turned on. */
  warning: string | null;
  onChange: (isPublic: boolean) => void;
};

const statusOf = ({ is_public, is_handed_on, share_token }: Partial<StudyFolder> = {}) =>
  is_public
    ? `已公开，可被发现页「资料」浏览\n口令：${share_token}`
    : is_handed_on
      ? '未公开，但拿到分享海报的人可以打开'
      : '未公开，仅你自己可见';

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
    status: statusOf(folder),
    saving,
    disabled: !folder || !isOrdinary,
    warning: isOrdinary ? null : '该类型文件夹不支持在学习广场公开',
    onChange,
  };
}
