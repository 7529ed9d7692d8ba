import { type ChangelogItem, changelogApi } from './api/changelog';
import { storage } from './platform/storage';

const BOOTED_KEY = 'changelog.has_completed_boot';
const LAST_SEEN_KEY = 'changelog.last_modal_seen_id';

/** The newest release note, unless this device has shown it. The very first start only takes note of it. */
export async function unseenNote(): Promise<ChangelogItem | null> {
  const { latest } = await changelogApi.getLatest();
  if (!latest) return null;
  if ((await storage.getItem(BOOTED_KEY)) === null) {
    await storage.setItem(LAST_SEEN_KEY, String(latest.id));
    await storage.setItem(BOOTED_KEY, '1');
    return null;
  }
  const lastSeen = Number.parseInt((await storage.getItem(LAST_SEEN_KEY)) ?? '', 10) || 0;
  return latest.id > lastSeen ? latest : null;
}

/** Remembered here and on the server; where one of them fails, the other still holds. */
export async function noteSeen({ id }: ChangelogItem) {
  await storage.setItem(LAST_SEEN_KEY, String(id)).catch(() => {});
  await changelogApi.markRead({ last_read_id: id }).catch(() => {});
}
