import { readdirSync, readFileSync, statSync } from 'node:fs';
import { basename, dirname, join, relative } from 'node:path';
import { fileURLToPath } from 'node:url';
import type { BaiduFileEntry } from '@/lib/api/cloud-drive';
import { formatOf, resolvedFormatKey } from '@/lib/library/formats';

const home = fileURLToPath(new URL('files', import.meta.url));
const DAY = 24 * 3600;

/** What lies on everybody's netdisk here: the real files beside this one, each some days older than the last. */
const entries = readdirSync(home, { recursive: true, withFileTypes: true })
  .map((entry) => ({ path: join(entry.parentPath, entry.name), is_dir: entry.isDirectory() }))
  .sort((one, other) => (one.path < other.path ? -1 : 1))
  .map(({ path, is_dir }, place) => ({
    dir: `/${relative(home, dirname(path))}`,
    read: () => readFileSync(path),
    entry: {
      fs_id: 1000 + place,
      server_filename: basename(path),
      is_dir,
      size: is_dir ? 0 : statSync(path).size,
      server_mtime: Math.round(Date.now() / 1000 - (place + 0.7) * 2.3 * DAY),
      can_import_for_course:
        !is_dir && formatOf(resolvedFormatKey({ original_filename: basename(path) })).isSource === true,
    } satisfies BaiduFileEntry,
  }));

export type DriveFile = (typeof entries)[number];

export const fileById = (id: number) => entries.find(({ entry }) => entry.fs_id === id && !entry.is_dir);
export const filesIn = (dir: string) => entries.filter((file) => file.dir === dir);
export const hasFolder = (dir: string) =>
  dir === '/' ||
  entries.some(({ dir: above, entry }) => entry.is_dir && join(above, entry.server_filename) === dir);
