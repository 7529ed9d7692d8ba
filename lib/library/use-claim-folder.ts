import { router } from 'expo-router';
import { useState } from 'react';
import { studyApi } from '@/lib/api/study';
import { alertError, confirm } from '@/lib/platform/dialog';
import { signedInFirst } from '@/lib/sign-in/signed-in-first';

/** Copies a shared folder into the learner's own library. */
export function useClaimFolder(token: string) {
  const [claiming, setClaiming] = useState(false);
  const see = () => router.replace({ pathname: '/files', params: { tab: 'folders' } });
  async function claim() {
    if (!(await signedInFirst('请先登录', '登录后可领取到我的云端目录'))) return;
    setClaiming(true);
    let isNew = true;
    try {
      isNew = (await studyApi.forkFolderByShareToken({ token }))?.is_new !== false;
    } catch (error) {
      setClaiming(false);
      return alertError('领取失败', error);
    }
    setClaiming(false);
    const told = isNew ? '文件夹已复制到你的云端目录' : '这个文件夹已经在你的云端目录里了';
    const wantsToSee = await confirm('已领取', told, { yes: '去查看', no: '好的' });
    if (wantsToSee) see();
  }
  return { claiming, claim, see };
}
