import { randomBytes } from 'node:crypto';
import type { BaiduBindingStatus } from '@/lib/api/cloud-drive';
import { validateUploadFile } from '@/lib/upload-limits/rules';
import { now } from '../clock';
import type { Contents } from '../library/contents';
import { refuse } from '../refusal';
import type { Store, User } from '../store';
import { uploadLimitsOf } from '../upload-limits';
import type { DriveFile } from './disk';

const MINUTES_TO_AGREE = 10;

type Authorisation = { user_id: number; until: number; code?: string };

export type Drives = ReturnType<typeof openDrives>;

/** Netdisks that learners connect. A connection lasts `life` seconds; with 0 there are none here. */
export function openDrives({ driveBindings, users }: Store, contents: Contents, life: number) {
  const authorisations = new Map<string, Authorisation>();
  const bindingOf = (user: User) => driveBindings.first({ user_id: user.id });

  function waiting(state: string) {
    const found = authorisations.get(state);
    return found && found.until > Date.now() ? found : refuse(400, '授权已失效，请回到翎学重新授权');
  }

  function statusOf(user: User): BaiduBindingStatus {
    const binding = bindingOf(user);
    return {
      configured: life > 0,
      authorized: binding !== undefined,
      needs_reauth: binding !== undefined && binding.until < now(),
      baidu_username: binding?.baidu_username ?? null,
    };
  }

  return {
    statusOf,
    checkConnected(user: User) {
      const { configured, authorized, needs_reauth } = statusOf(user);
      if (!configured || !authorized) refuse(409, '还没有连接百度网盘');
      if (needs_reauth) refuse(409, '百度网盘授权已过期，请重新授权');
    },

    /** Begins an authorisation; its state is known to the person who asked, and good for nobody else. */
    ask(user: User) {
      if (!life) refuse(409, '百度网盘暂未开放');
      for (const [state, { until }] of authorisations) if (until < Date.now()) authorisations.delete(state);
      const state = randomBytes(16).toString('hex');
      authorisations.set(state, { user_id: user.id, until: Date.now() + MINUTES_TO_AGREE * 60_000 });
      return state;
    },
    whoAsked: (state: string) => users.get(waiting(state).user_id)?.nickname,
    agree(state: string) {
      const code = randomBytes(16).toString('hex');
      waiting(state).code = code;
      return code;
    },
    connect(user: User, { code, state }: { code: string; state: string }) {
      const authorisation = waiting(state);
      if (authorisation.user_id !== user.id || !code || authorisation.code !== code)
        refuse(400, '授权已失效，请回到翎学重新授权');
      authorisations.delete(state);
      driveBindings.removeWhere({ user_id: user.id });
      driveBindings.add({
        user_id: user.id,
        baidu_username: `${user.nickname}的网盘`,
        until: new Date(Date.now() + life * 1000).toISOString(),
      });
    },
    disconnect: (user: User) => driveBindings.removeWhere({ user_id: user.id }),

    /** Puts a copy into the library, or tells why it can't be taken. */
    async take(user: User, { entry, read }: DriveFile, folder_id: number | null) {
      const { server_filename: filename, size, is_dir, can_import_for_course } = entry;
      if (is_dir) return { filename, error: '子文件夹需要单独导入' };
      if (!can_import_for_course) return { filename, error: '格式暂不支持' };
      const { ok, message } = validateUploadFile({ name: filename, size }, uploadLimitsOf(user));
      if (!ok) return { filename, error: message };
      const place = { user_id: user.id, folder_id };
      const content = await contents.addFile(place, { name: filename, content: read() });
      return { filename, content_id: content.id };
    },
  };
}
