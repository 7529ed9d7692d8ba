import type { fetchIntoCache as fetchOnPhone } from './cache';

// A browser has no cache of its own for files: an address leads to the bytes in memory.
const written = new Map<string, string>();

export function writeToCache(name: string, bytes: Uint8Array<ArrayBuffer>) {
  const address = URL.createObjectURL(new Blob([bytes]));
  written.set(name, address);
  return address;
}

export const findInCache = (name: string) => written.get(name);

export const fetchIntoCache: typeof fetchOnPhone = async (address) => {
  const answer = await fetch(address).catch(() => null);
  if (!answer?.ok) return { status: answer?.status ?? 0 };
  const file = await answer.blob();
  return { uri: URL.createObjectURL(file), type: file.type };
};

export const keepInCache = async (answer: Response, _name: string) =>
  URL.createObjectURL(await answer.blob());
