import type { StudyFolder } from '@/lib/api/library';
import { studyApi } from '@/lib/api/study';
import { alertError, choose, confirm } from '@/lib/platform/dialog';

/** Asks whether a folder goes to the recycle bin or for good. Answers whether it has gone. */
export async function deleteFolder({ id, title }: StudyFolder) {
  const permanent = await choose<boolean | null>({
    title: '删除文件夹',
    message: `「${title}」如何删除？`,
    choices: [
      { label: '取消', value: null, cancel: true },
      { label: '移入回收站', value: false },
      { label: '永久删除', value: true, destructive: true },
    ],
  });
  // Compared with null itself, because false is a real choice here: the recycle bin.
  if (permanent === null) return false;
  const warning = `永久删除「${title}」？此操作不可恢复，文件夹内所有内容将一并永久删除。`;
  // Only permanent deletion asks twice; declining leaves the folder untouched.
  if (permanent && !(await confirm('再次确认', warning, { yes: '永久删除', destructive: true })))
    return false;
  try {
    await studyApi.deleteFolder({ folder_id: id, permanent });
    return true;
  } catch (error) {
    // The failure is shown here, so the caller gets the same false as after a cancel and needn't
    // report it.
    alertError('删除失败', error);
    return false;
  }
}
