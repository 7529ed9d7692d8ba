import { File, Paths } from 'expo-file-system';

/** Writes a file into the cache, and tells its address. */
export function writeToCache(name: string, bytes: Uint8Array) {
  const file = new File(Paths.cache, name);
  file.write(bytes);
  return file.uri;
}

/** The address of a file that the cache still has. */
export function findInCache(name: string) {
  const file = new File(Paths.cache, name);
  return file.exists ? file.uri : undefined;
}

/** Keeps an answer as a file in the cache, and tells its address. */
export const keepInCache = async (answer: Response, name: string) =>
  writeToCache(
    `qb-${Date.now()}-${name.replace(/[^\w.-]+/g, '_')}`,
    new Uint8Array(await answer.arrayBuffer()),
  );
