import type { DownloadedFile } from '@/lib/api/download';
import { shareFile } from './share-file';

/**
 * Puts a file where the learner keeps such things, and tells where that is. Nothing is told when they turned
 * away, or on a phone whose own sheet offers to keep it.
 */
export async function saveFile(file: DownloadedFile): Promise<string | null> {
  await shareFile(file);
  return null;
}
