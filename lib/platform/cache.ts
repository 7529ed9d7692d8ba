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

const placeFor = (name: string) =>
  new File(Paths.cache, `qb-${Date.now()}-${name.replace(/[^\w.-]+/g, '_')}`);

/** Keeps an answer as a file in the cache, and tells its address. */
export async function keepInCache(answer: Response, name: string) {
  const file = placeFor(name);
  file.write(new Uint8Array(await answer.arrayBuffer()));
  return file.uri;
}

type Fetched = { uri: string; type: string } | { status: number };

/**
 * Fetches a file straight into the cache: a document may be larger than the memory that a phone gives an app. Tells
 * its address and type, or with which status it was refused; 0 when no answer came.
 */
export async function fetchIntoCache(address: string, name: string): Promise<Fetched> {
  const file = placeFor(name);
  try {
    await File.downloadFileAsync(address, file);
    return { uri: file.uri, type: file.type };
  } catch (error) {
    // Android leaves what has arrived.
    if (file.exists) file.delete();
    return { status: Number(/status:? (\d+)/.exec(String(error))?.[1] ?? 0) };
  }
}
