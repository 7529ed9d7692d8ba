import { unzipSync } from 'fflate';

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
