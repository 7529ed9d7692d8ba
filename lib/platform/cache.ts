import { File, Paths } from 'expo-file-system';

/** Keeps an answer as a file in the cache, and tells its address. */
export async function keepInCache(answer: Response, name: string) {
  const file = new File(Paths.cache, `qb-${Date.now()}-${name.replace(/[^\w.-]+/g, '_')}`);
  file.write(new Uint8Array(await answer.arrayBuffer()));
  return file.uri;
}
