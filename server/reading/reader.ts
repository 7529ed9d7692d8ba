import { isUtf8 } from 'node:buffer';
import { existsSync, mkdirSync } from 'node:fs';
import { readFile } from 'node:fs/promises';
import { join } from 'node:path';
import type { Files } from '../files';
import { type Helpers, JobFailure, TooMuch } from '../helpers/helpers';
import { ifPossible } from '../patience';
import type { Store } from '../store';
import type { FileText } from './files';
import { BROKEN } from './reasons';

const PAGE_WIDTH = 1100;
const THUMBNAIL_WIDTH = 480;
/** Raised when files are read in a better way, so that each is read anew. */
const WAY = 7;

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
  function keep(file: string, { pages, unreadable }: FileText): FileText {
    if (files.has(file))
      ifPossible(() =>
        store.together(() => {
          store.readings.removeWhere({ file });
          store.readings.add({ file, pages, unreadable, way: WAY });
        }),
      );
    return { pages, unreadable };
  }

  /** The text of a file, page by page, or why it can't be read. One that takes too much is refused. */
  async function read(path: string): Promise<FileText> {
    const kept = store.readings.first({ file: path });
    if (kept?.way === WAY) return kept;
    try {
      return await once(path, async () =>
        keep(path, await helpers.ask(ownerOf(path), 'readPages', files.at(path))),
      );
    } catch (error) {
      if (error instanceof JobFailure) return keep(path, { pages: [], unreadable: BROKEN });
      throw error;
    }
  }

  return {
    read,
    /** A long document takes seconds to read, which begins before it is opened. */
    begin: (path: string) => {
      read(path).catch((error) => {
        // It may be deleted by then.
        if (error.code !== 'ENOENT') console.error(error);
      });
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
