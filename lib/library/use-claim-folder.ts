import { router } from 'expo-router';
import { useState } from 'react';
import { getCurrentUserId } from '@/lib/api/session';
import { studyApi } from '@/lib/api/study';
import { alert, alertError, confirm } from '@/lib/platform/dialog';

/** Copies a shared folder into the learner's own library. */
export function useClaimFolder(token: string) {
  const [claiming, setClaiming] = useState(false);
  async function claim() {
    if (!(await getCurrentUserId())) return alert('请先登录', '登录后可领取到我的云端目录');
    setClaiming(true);
    try {
      await studyApi.forkFolderByShareToken({ token });
    } catch (error) {
      setClaiming(false);
      return alertError('领取失败', error);
    }
    setClaiming(false);
    const wantsToSee = await confirm('已领取', '文件夹已复制到你的云端目录', { yes: '去查看', no: '好的' });
    if (wantsToSee) router.replace({ pathname: '/files', params: { tab: 'folders' } });
  }
  return { claiming, claim };
}
