import { isUtf8 } from 'node:buffer';
import { existsSync, mkdirSync } from 'node:fs';
import { readFile } from 'node:fs/promises';
import { join } from 'node:path';
import type { Files } from '../files';
import { type Helpers, JobFailure, TooMuch } from '../helpers/helpers';
import { ifPossible } from '../patience';
import type { Store } from '../store';

const PAGE_WIDTH = 1100;
const THUMBNAIL_WIDTH = 480;

export type Reader = ReturnType<typeof openReader>;

/** Text and pictures of kept files, each made when it is first asked for, and kept. */
export function openReader(store: Store, files: Files, helpers: Helpers) {
  const running = new Map<string, Promise<unknown>>();
  /** What took too much gets another chance when the server starts anew. */
  const givenUp = new Set<string>();

  function once<Answer>(key: string, work: () => Promise<Answer>) {
    if (givenUp.has(key)) return Promise.reject(new TooMuch());
    const begun =
      (running.get(key) as Promise<Answer> | undefined) ??
      work()
        .catch((error) => {
          if (error instanceof TooMuch) givenUp.add(key);
          throw error;
        })
        .finally(() => running.delete(key));
    running.set(key, begun);
    return begun;
  }
  /** Whose turn it is to be served; what belongs to nobody shares one. */
  const ownerOf = (file: string) =>
    (store.contents.first({ file }) ?? store.sentFiles.first({ file }))?.user_id ?? 'nobody';

  /** A file that went while it was read leaves nothing behind. */
  function keep(file: string, pages: string[]) {
    if (files.has(file) && !store.readings.first({ file }))
      ifPossible(() => store.readings.add({ file, pages }));
    return pages;
  }

  /** The text of a file, page by page; none when it can't be read. One that takes too much is refused. */
  async function pagesOf(path: string): Promise<string[]> {
    const kept = store.readings.first({ file: path });
    if (kept) return kept.pages;
    try {
      return await once(path, async () =>
        keep(path, await helpers.ask(ownerOf(path), 'readPages', files.at(path))),
      );
    } catch (error) {
      if (error instanceof JobFailure) return keep(path, []);
      throw error;
    }
  }

  return {
    pagesOf,
    /** A long document takes seconds to read, which begins before it is opened. */
    begin: (path: string) => {
      pagesOf(path).catch(console.error);
    },

    /** Viewers take every text for UTF-8, which older Chinese files are not. */
    async toUtf8(path: string, person: number) {
      const bytes = await readFile(files.at(path));
      const hasMark = bytes[0] === 0xef;
      if (hasMark || !isUtf8(bytes)) await helpers.ask(person, 'toUtf8', files.at(path));
    },

    /** Where the JPEG of a page lies, or a small one of the picture itself. */
    picture(path: string, name: string) {
      const to = join(files.picturesOf(path), name);
      return once(to, async () => {
        if (existsSync(to)) return to;
        mkdirSync(files.picturesOf(path), { recursive: true });
        const page = Number.parseInt(name.replace(/^\D+/, ''), 10) || 0;
        const width = page ? PAGE_WIDTH : THUMBNAIL_WIDTH;
        await helpers.ask(ownerOf(path), 'drawFile', files.at(path), page, width, to);
        return to;
      });
    },
  };
}
