import { randomBytes } from 'node:crypto';
import { existsSync, mkdirSync, readFileSync, rmSync, statSync, writeFileSync } from 'node:fs';
import { basename, extname, join } from 'node:path';

export type Files = ReturnType<typeof openFiles>;

/** Files lie under names that nobody guesses, so that they can be read without a token. */
export function openFiles(data: string) {
  const folder = join(data, 'uploads');
  mkdirSync(folder, { recursive: true });
  /** Pickers name some files without an ending; then the type has one: "application/pdf", "image/png". */
  function nameFor(name: string, type = '') {
    const [, kind = ''] = /^(?!text)\w+\/(\w{3,4})$/.exec(type) ?? [];
    const ending = (extname(name) || (kind && `.${kind}`)).toLowerCase().replace(/[^.\w]/g, '');
    return `/uploads/${randomBytes(16).toString('hex')}${ending}`;
  }
  /** Where the file lies on this machine. */
  const at = (path: string) => join(folder, basename(path));
  return {
    folder,
    /** Answers the file's path on this server, which stays the same for good. */
    keep(name: string, bytes: Buffer | string, type?: string) {
      const path = nameFor(name, type);
      writeFileSync(at(path), bytes);
      return path;
    },
    nameFor,
    at,
    has: (path: string) => existsSync(at(path)),
    sizeOf: (path: string) => statSync(at(path)).size,
    write: (path: string, text: string) => writeFileSync(at(path), text),
    read: (path: string) => readFileSync(at(path)),
    remove: (path: string) => rmSync(at(path), { force: true }),
  };
}

/** Stored paths become whole addresses when they leave; addresses elsewhere stay as they are. */
export const addressOf = (origin: string, path: string | null | undefined) =>
  path?.startsWith('/') ? origin + path : (path ?? null);

/** The stored path of one of this server's addresses, whichever way the server was asked. */
export const pathOf = (address: string) => /\/uploads\/[0-9a-f]{32}(\.\w+)?$/.exec(address)?.[0];
