import { Directory, File, Paths } from 'expo-file-system';
import type { DownloadedFile } from '@/lib/api/download';

/** A copy under the name that the learner knows: whatever takes a file elsewhere takes its name on the disk along. */
export async function copyNamed({ uri, filename }: DownloadedFile) {
  const folder = new Directory(Paths.cache, 'shared');
  folder.create({ idempotent: true });
  const copy = new File(folder, filename.replace(/[/\\]/g, '_'));
  await new File(uri).copy(copy, { overwrite: true });
  return copy;
}
