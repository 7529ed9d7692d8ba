import { logger } from './logger';
import { forgetWithPerson, type UserInfo } from './person';
import { storage } from './platform/storage';

const KEY = 'profile_cache_v1';

export type CachedProfile = { userId: number | null; user: UserInfo | null; updatedAt: number };

let memory: CachedProfile | null = null;
let hydrated = false;
let reading: Promise<CachedProfile | null> | undefined;

/** What the profile tab last showed, so that the next start draws it at once. */
export const getCachedProfileSync = () => memory;

/** The storage is read once; whoever asks meanwhile waits for that one read. */
export async function loadCachedProfile() {
  if (hydrated) return memory;
  reading ??= storage
    .getItem(KEY)
    .then(safeParse)
    .catch((error) => {
      logger.warn('[profile-cache] hydrate 失败', error);
      return null;
    });
  const kept = await reading;
  if (!hydrated) memory = kept;
  hydrated = true;
  return memory;
}

export async function saveCachedProfile({ user }: { user: UserInfo | null }) {
  memory = { userId: user?.id ?? null, user, updatedAt: Date.now() };
  hydrated = true;
  await storage
    .setItem(KEY, JSON.stringify(memory))
    .catch((error) => logger.warn('[profile-cache] 写入失败', error));
}

export async function clearCachedProfile() {
  memory = null;
  hydrated = true;
  await storage.removeItem(KEY).catch((error) => logger.warn('[profile-cache] 清除失败', error));
}
forgetWithPerson(clearCachedProfile);

function safeParse(text: string | null): CachedProfile | null {
  try {
    const kept = JSON.parse(text || 'null');
    if (!kept || typeof kept !== 'object') return null;
    const { userId, user, updatedAt } = kept;
    return {
      userId: typeof userId === 'number' ? userId : null,
      user: user ?? null,
      updatedAt: typeof updatedAt === 'number' ? updatedAt : 0,
    };
  } catch {
    return null;
  }
}
