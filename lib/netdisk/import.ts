import { type BaiduFileEntry, cloudDriveApi } from '@/lib/api/cloud-drive';
import { logger } from '@/lib/logger';
import { openTab } from '@/lib/navigation';
import { alert, alertError, choose } from '@/lib/platform/dialog';

/** What the AI-create tab makes of an imported file, by the part of it that sent the learner here. */
const ACTIONS = { flashcard: '生成闪卡', upload: '生成题目', course: '生成 AI 课程' };
type TargetTab = keyof typeof ACTIONS;

const tabOf = (name: string) => (name in ACTIONS ? (name as TargetTab) : 'course');

export type Target = { folder_id: number | null; tab: string };

/** Puts a file into the library, from where it can go straight to the AI-create tab. */
export async function importFile({ fs_id, server_filename }: BaiduFileEntry, { folder_id, tab }: Target) {
  try {
    const reply = await cloudDriveApi.importBaiduFile({ fs_id, title_hint: server_filename, folder_id });
    const { success, content_id, filename, error } = reply;
    if (success && content_id) offerNext(content_id, filename ?? server_filename, tabOf(tab));
    else alert('导入失败', error || '请稍后重试');
  } catch (error) {
    logger.error('importBaiduFile 失败', error);
    alertError('导入失败', error);
  }
}

async function offerNext(id: number, name: string, activeTab: TargetTab) {
  const goesOn = await choose({
    title: '已导入',
    message: `「${name}」已添加到我的文件`,
    choices: [
      { label: ACTIONS[activeTab], value: true },
      { label: '继续选择', value: false, cancel: true },
    ],
  });
  if (!goesOn) return;
  openTab({
    pathname: '/(tabs)/ai-create',
    params: {
      activeTab,
      selectedContentId: String(id),
      selectedContentTitle: name,
      selectionToken: `baidu_${Date.now()}`,
    },
  });
}

/** Puts what the library takes of a folder into it, and tells why the rest stays out. */
export async function importFolder(dir: string, { folder_id }: Target) {
  try {
    const reply = await cloudDriveApi.importBaiduFolder({ dir, folder_id, max_items: 20 });
    const count = reply.imported.filter(({ success }) => success).length;
    const reasons = reply.skipped.map(({ reason }) => reason);
    const why = reasons.length ? `（${reasons.slice(0, 3).join('；')}${reasons.length > 3 ? '…' : ''}）` : '';
    alert('批量导入完成', `成功 ${count} 个，跳过 ${reasons.length} 个${why}`);
  } catch (error) {
    logger.error('importBaiduFolder 失败', error);
    alertError('批量导入失败', error);
  }
}
