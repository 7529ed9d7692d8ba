import { isLoggedIn } from '@/lib/api/session';
import { openSignIn } from '@/lib/navigation';
import { confirm } from '@/lib/platform/dialog';

/** Answers whether somebody is signed in. Others are told what that is needed for, and led there and back. */
export async function signedInFirst(title: string, message: string) {
  if (await isLoggedIn()) return true;
  if (await confirm(title, message, { yes: '去登录' })) openSignIn();
  return false;
}

export const signedInToCreate = () => signedInFirst('登录后即可创作', '资料和生成的内容会保存在你的账号里。');
