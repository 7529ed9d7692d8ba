import { unzipSync } from 'fflate';
import { Decompress } from 'fzstd';
import { refuse } from '../refusal';
import { TOO_MUCH } from './reasons';

const MOST = 100 * 1024 * 1024;

/** Whether the texts of a packed file are more than anybody wrote, as it says itself. Pictures don't count. */
export function isPackedTooTight(bytes: Buffer) {
  let size = 0;
  unzipSync(bytes, {
    filter({ name, originalSize }) {
      if (/\.(xml|rels|anki\d+)$/i.test(name)) size += originalSize;
      return false;
    },
  });
  return size > MOST;
}

/** The folders of a packed file, which tell what it is. */
export function foldersIn(bytes: Buffer) {
  const folders = new Set<string>();
  unzipSync(bytes, {
    filter({ name }) {
      folders.add(name.split('/')[0] ?? '');
      return false;
    },
  });
  return folders;
}

/** What was packed as Zstandard, which is counted as it comes out. */
export function fromZstd(packed: Uint8Array) {
  const parts: Uint8Array[] = [];
  let size = 0;
  const unpacking = new Decompress((part) => {
    size += part.length;
    if (size > MOST) refuse(400, TOO_MUCH);
    parts.push(part);
  });
  unpacking.push(packed, true);
  return Buffer.concat(parts);
}
