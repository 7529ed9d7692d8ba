import type { ChatAttachment } from '@/lib/api/agents';
import { pathOf } from '../files';
import type { User } from '../store';
import type { Services } from './services';
import type { Turn } from './turn';

/** "这份笔记说了什么" */
export const POINTS_AT = /[这那][份个篇些张道]|它|文件|附件|[上里]面/;
const MOST_FILES = 3;
/** Nobody waits in a chat until a scanned book has been read. */
const MOST_PICTURED = 5;

/** Reads what somebody has sent in a chat, and nobody else's. */
export function sentFiles({ store, reader }: Pick<Services, 'store' | 'reader'>) {
  async function read({ id: user_id }: User, { filename: title, cos_url }: ChatAttachment) {
    const path = pathOf(cos_url);
    const isOwn = !!path && !!store.sentFiles.first({ file: path, user_id });
    const found = isOwn
      ? await reader.read(path, { page_end: MOST_PICTURED }).catch(() => undefined)
      : undefined;
    return { title, text: (found?.pages ?? []).join('\n').trim(), unreadable: found?.unreadable };
  }
  /** What was sent stays known for as long as it is among the last. */
  async function last({ user, talk, files, may }: Turn) {
    const all = [...talk.flatMap((said) => (said.role === 'user' ? said.files : [])), ...files];
    return may('read_files') ? Promise.all(all.slice(-MOST_FILES).map((file) => read(user, file))) : [];
  }
  return { read, last };
}
