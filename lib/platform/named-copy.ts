import { Directory, File, Paths } from 'expo-file-system';
import type { DownloadedFile } from '@/lib/api/download';

// What no file's name holds, and what Android's addresses don't.
const UNNAMEABLE = /[/\\[\]|]/g;

/** A copy under the name that the learner knows: whatever takes a file elsewhere takes its name on the disk along. */
export async function copyNamed({ uri, filename }: DownloadedFile) {
  const folder = new Directory(Paths.cache, 'shared');
  folder.create({ idempotent: true });
  const copy = new File(folder, filename.replace(UNNAMEABLE, '_'));
  await new File(uri).copy(copy, { overwrite: true });
  return copy;
}
