import { randomBytes } from 'node:crypto';
import {
  existsSync,
  mkdirSync,
  readdirSync,
  readFileSync,
  renameSync,
  rmSync,
  statSync,
  writeFileSync,
} from 'node:fs';
import { open } from 'node:fs/promises';
import { basename, extname, join } from 'node:path';
import { refuseSize } from './upload-limits';

/** A file on its way in. It goes by itself unless it is kept. */
export type Arrived = { arrivedAt: string; size: number };

export type Files = ReturnType<typeof openFiles>;

const randomName = () => randomBytes(16).toString('hex');

/**
 * A path of its own for a file that is to be kept. Pickers name some files without an ending; then the type has one:
 * "application/pdf", "image/png".
 */
export function pathFor(name: string, type = '') {
  const [, kind = ''] = /^(?!text)\w+\/(\w{3,4})$/.exec(type) ?? [];
  const ending = (extname(name) || (kind && `.${kind}`))
    .toLowerCase()
    .replace(/[^.\w]/g, '')
    .slice(0, 16);
  return `/uploads/${randomName()}${ending}`;
}

/** Files lie under names that nobody guesses, so that they can be read without a token. */
export function openFiles(data: string) {
  const folder = join(data, 'uploads');
  const pictures = join(data, 'pictures');
  const arrivals = join(data, 'arrivals');
  const scratch = join(data, 'scratch');
  for (const place of [folder, pictures]) mkdirSync(place, { recursive: true });
  // Whatever was on its way or being worked on when the server went down has nobody to keep it.
  for (const place of [arrivals, scratch]) {
    rmSync(place, { recursive: true, force: true });
    mkdirSync(place);
  }

  /** Where the file lies on this machine. */
  const at = (path: string) => join(folder, basename(path));
  /** Where the pictures of its pages lie. */
  const picturesOf = (path: string) => join(pictures, basename(path));

  /** Whoever finds a file finds it whole. */
  function keepAs(path: string, content: Buffer | string | Arrived) {
    if (typeof content === 'object' && 'arrivedAt' in content) return renameSync(content.arrivedAt, at(path));
    const arrivedAt = join(arrivals, randomName());
    try {
      writeFileSync(arrivedAt, content);
      renameSync(arrivedAt, at(path));
    } finally {
      rmSync(arrivedAt, { force: true });
    }
  }

  return {
    folder,
    /** Where long work unpacks things: what lies here is gone at the next start. */
    scratch,
    /** Answers the file's path on this server, which stays the same for good. */
    keep(name: string, content: Buffer | string | Arrived, type?: string) {
      const path = pathFor(name, type);
      keepAs(path, content);
      return path;
    },
    keepAs,

    /**
     * Writes a file as it comes in. Whoever sends more than `most` bytes, or more than there is room for, is heard
     * out, since a line that breaks off tells nobody why.
     */
    async receive(chunks: AsyncIterable<Buffer>, most: number): Promise<Arrived> {
      const arrivedAt = join(arrivals, randomName());
      const file = await open(arrivedAt, 'wx');
      let size = 0;
      let failure: unknown;
      try {
        for await (const chunk of chunks) {
          size += chunk.length;
          if (size > most || failure) continue;
          await file.appendFile(chunk).catch((error) => {
            failure = error;
            // On a full disk others need the room at once.
            return file.truncate();
          });
        }
        if (size > most) refuseSize(size, most);
        if (failure) throw failure;
        return { arrivedAt, size };
      } catch (error) {
        rmSync(arrivedAt);
        throw error;
      } finally {
        await file.close();
      }
    },
    forget: ({ arrivedAt }: Arrived) => rmSync(arrivedAt, { force: true }),

    at,
    picturesOf,
    has: (path: string) => existsSync(at(path)),
    sizeOf: (path: string) => statSync(at(path)).size,
    read: (path: string) => readFileSync(at(path)),
    /** Also those of which only pictures are left. */
    list: () => [folder, pictures].flatMap((place) => readdirSync(place)).map((name) => `/uploads/${name}`),
    remove(path: string) {
      rmSync(at(path), { force: true });
      rmSync(picturesOf(path), { recursive: true, force: true });
    },
  };
}

/** Stored paths become whole addresses when they leave; addresses elsewhere stay as they are. */
export const addressOf = (origin: string, path: string | null | undefined) =>
  path?.startsWith('/') ? origin + path : (path ?? null);

/** The stored path of one of this server's addresses, whichever way the server was asked. */
export const pathOf = (address: string) => /\/uploads\/[0-9a-f]{32}(\.\w+)?$/.exec(address)?.[0];
