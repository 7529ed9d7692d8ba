import { logger } from '@/lib/logger';
import type { TextStore } from '@/lib/sign-in/kept';

const KEY = 'quorvel_device_id';

/** The device's name for the server: made once per installation, and read once per run. */
export function nameDevice(storage: TextStore, newDeviceId: () => string) {
  let id: Promise<string> | undefined;
  async function getOrCreateDeviceId() {
    const kept = (await storage.getItem(KEY).catch(() => null))?.trim().slice(0, 128);
    if (kept) return kept;
    const made = newDeviceId().slice(0, 128);
    await storage
      .setItem(KEY, made)
      .catch((error: unknown) => logger.error('[API] 保存 device_id 失败:', error));
    return made;
  }
  return async () => {
    id ??= getOrCreateDeviceId();
    return { 'X-Client-Platform': 'app', 'X-Device-Id': await id };
  };
}
