import { loadable } from '@/lib/api/loadable';
import { logger } from '@/lib/logger';
import { storage } from '@/lib/platform/storage';

export type NoteDraft = {
  body?: string;
  is_public?: boolean;
  /** What the note said when this was begun: another tab or device may have changed it since. */
  before: string;
};
type NoteOn = { learnerId: number | null; item_id: number };

const keyOf = ({ learnerId, item_id }: NoteOn) => `left_note_v1:${learnerId ?? ''}:${item_id}`;

/** What was written on a question and not saved, for whoever comes back to it on this device. */
export const leftNote = loadable('a note that was left', async (on: NoteOn) => {
  const kept = await storage.getItem(keyOf(on)).catch(() => null);
  return { draft: JSON.parse(kept ?? 'null') as NoteDraft | null };
});

const quietly = (work: Promise<unknown>) =>
  work.catch((error) => logger.error('[leftNote] 本地记录失败', error));

export const keepNote = (on: NoteOn, draft: NoteDraft) =>
  quietly(storage.setItem(keyOf(on), JSON.stringify(draft)));

/** It has been saved or given up. What another tab is writing stays. */
export const letGoOfNote = (on: NoteOn, draft: NoteDraft) =>
  quietly(
    storage
      .getItem(keyOf(on))
      .then((kept) => (kept === JSON.stringify(draft) ? storage.removeItem(keyOf(on)) : undefined)),
  );
