import { randomBytes } from 'node:crypto';
import { mkdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { basename, extname, join } from 'node:path';

export type Files = ReturnType<typeof openFiles>;

/** Files lie under names that nobody guesses, so that they can be read without a token. */
export function openFiles(data: string) {
  const folder = join(data, 'uploads');
  mkdirSync(folder, { recursive: true });
  return {
    folder,
    /** Answers the file's path on this server, which stays the same for good. */
    keep(name: string, bytes: Buffer | string) {
      const ending = extname(name)
        .toLowerCase()
        .replace(/[^.\w]/g, '');
      const kept = `${randomBytes(16).toString('hex')}${ending}`;
      writeFileSync(join(folder, kept), bytes);
      return `/uploads/${kept}`;
    },
    read: (path: string) => readFileSync(join(folder, basename(path))),
    remove: (path: string) => rmSync(join(folder, basename(path)), { force: true }),
  };
}

/** Stored paths become whole addresses when they leave; addresses elsewhere stay as they are. */
export const addressOf = (origin: string, path: string | null | undefined) =>
  path?.startsWith('/') ? origin + path : (path ?? null);
