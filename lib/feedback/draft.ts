import { logger } from '@/lib/logger';
import { store } from '@/lib/platform/store';

export type FeedbackDraft = { category: string; content: string; contact: string };
/** What one person typed is shown to nobody else. */
type Kept = FeedbackDraft & { owner: number | null };

const keyOf = (scope: string) => `feedback_draft_${scope}`;

export async function readDraft(scope: string, owner: number | null): Promise<FeedbackDraft | null> {
  try {
    const kept: Kept | null = JSON.parse((await store.getItem(keyOf(scope))) ?? 'null');
    return kept?.owner === owner && typeof kept.content === 'string' ? kept : null;
  } catch {
    return null;
  }
}

export const keepDraft = (scope: string, draft: Kept) =>
  (draft.content.trim() || draft.contact.trim()
    ? store.setItem(keyOf(scope), JSON.stringify(draft))
    : store.removeItem(keyOf(scope))
  ).catch((error: unknown) => logger.warn('[feedback] 草稿保存失败', error));
