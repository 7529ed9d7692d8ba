import { storage } from '@/lib/platform/storage';

const KEY = 'qb_last_opened_v1';

/** When each bank was last opened, in milliseconds, by its id. */
export type QuestionBankOpenedMap = Record<string, number>;

async function read(): Promise<QuestionBankOpenedMap | null> {
  try {
    const opened = JSON.parse((await storage.getItem(KEY)) ?? '{}');
    return typeof opened === 'object' && !Array.isArray(opened) ? opened : null;
  } catch {
    return null;
  }
}

export const loadQuestionBankOpenedMap = async () => (await read()) ?? {};

/** A record that can't be read stays as it is. Nobody waits for this, and it never fails. */
export async function recordQuestionBankOpened(bankId: string) {
  const id = bankId.trim();
  const opened = id && (await read());
  if (opened) await storage.setItem(KEY, JSON.stringify({ ...opened, [id]: Date.now() })).catch(() => {});
}

/** The bank opened last; of two opened at once, the first of the list. */
export function pickLastOpenedBankId(ids: (number | string)[], opened: QuestionBankOpenedMap) {
  let last: string | null = null;
  for (const id of ids.map(String)) if ((opened[id] ?? 0) > (opened[last ?? ''] ?? 0)) last = id;
  return last;
}

const MINUTE = 60_000;
const HOUR = 60 * MINUTE;
const DAY = 24 * HOUR;

export function formatQuestionBankLastOpened(time?: number | null) {
  if (!time || !Number.isFinite(time)) return '从未打开';
  const now = new Date();
  const past = now.getTime() - time;
  if (past < MINUTE) return '刚刚';
  if (past < HOUR) return `${Math.floor(past / MINUTE)} 分钟前`;
  if (past < DAY) return `${Math.floor(past / HOUR)} 小时前`;
  const then = new Date(time);
  const clock = [then.getHours(), then.getMinutes()].map((part) => String(part).padStart(2, '0')).join(':');
  const yesterday = new Date(now.getFullYear(), now.getMonth(), now.getDate() - 1);
  if (then.toDateString() === yesterday.toDateString()) return `昨天 ${clock}`;
  return `${then.getMonth() + 1}/${then.getDate()} ${clock}`;
}
