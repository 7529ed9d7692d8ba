import { logger } from './logger';
import { claim } from './platform/claim';
import { storage } from './platform/storage';

/** Names what nobody else has named, later things after earlier ones. */
export const newName = () => `${Date.now()}-${Math.random()}`;

export type Shelf<Kept extends { name: string }> = ReturnType<typeof openShelf<Kept>>;

/**
 * Where things lie on the device until the server has them: each by itself, and in the hands of one tab. Their keys
 * begin with `prefix`.
 */
export function openShelf<Kept extends { name: string }>(prefix: string) {
  const inHand = new Map<string, () => void>();
  const quietly = (written: Promise<unknown>) =>
    written.catch((error) => logger.error('[Shelf] 本地记录失败', error));

  async function take(name: string) {
    const letGo = await claim(prefix + name);
    if (letGo) inHand.set(name, letGo);
    return letGo !== null;
  }
  function letGo(name: string) {
    inHand.get(name)?.();
    inHand.delete(name);
  }
  async function read(name: string): Promise<Kept | null> {
    try {
      return JSON.parse((await storage.getItem(prefix + name)) ?? 'null');
    } catch {
      return null;
    }
  }
  async function names() {
    const keys = (await storage.getAllKeys()).filter((key) => key.startsWith(prefix));
    return keys.map((key) => key.slice(prefix.length)).sort();
  }
  return {
    take,
    letGo,
    /** Whatever lies here, in whose hands ever. */
    all: async () => (await Promise.all((await names()).map(read))).filter((kept) => kept !== null),
    /** What an earlier run of the app or a closed tab has left, in the order of its names. */
    async takeLeft() {
      const left: Kept[] = [];
      for (const name of (await names()).filter((one) => !inHand.has(one))) {
        const kept = (await take(name)) ? await read(name) : null;
        if (kept) left.push(kept);
        else letGo(name);
      }
      return left;
    },
    write: (kept: Kept) => quietly(storage.setItem(prefix + kept.name, JSON.stringify(kept))),
    remove: (name: string) => quietly(storage.removeItem(prefix + name)),
  };
}
