import type { ChatAttachment } from '@/lib/api/agents';
import { pathOf } from '../files';
import type { User } from '../store';
import type { Services } from './services';
import type { Turn } from './turn';

/** "这份笔记说了什么" */
export const POINTS_AT = /[这那][份个篇些张道]|它|文件|附件|[上里]面/;
const MOST_FILES = 3;
/** What was sent stays known for as long as it is among the last. */
export const lastSent = ({ talk, files }: Pick<Turn, 'talk' | 'files'>) =>
  [...talk.flatMap((said) => (said.role === 'user' ? said.files : [])), ...files].slice(-MOST_FILES);

/** Nobody waits in a chat until a scanned book has been read. */
const MOST_PICTURED = 5;

/** Reads what somebody has sent in a chat, and nobody else's. */
export const sentFiles =
  ({ store, reader }: Pick<Services, 'store' | 'reader'>) =>
  async (user: User, { cos_url }: ChatAttachment) => {
    const path = pathOf(cos_url);
    if (!path || !store.sentFiles.first({ file: path, user_id: user.id })) return;
    return reader.read(path, { page_end: MOST_PICTURED }).catch(() => undefined);
  };
