import { Directory, File, Paths } from 'expo-file-system';
import { isAvailableAsync, shareAsync } from 'expo-sharing';
import type { DownloadedFile } from '@/lib/api/download';
import { showPhoneSheet } from './phone-sheet';

/** Hands a file to whichever app the learner picks. False where the phone has no way for that. */
export async function shareFile(file: DownloadedFile, dialogTitle = `分享 ${file.filename}`) {
  if (!(await isAvailableAsync())) return false;
  // The other app takes the name on the disk, so a copy goes out under the one that the learner knows.
  const folder = new Directory(Paths.cache, 'shared');
  folder.create({ idempotent: true });
  const copy = new File(folder, file.filename.replace(/[/\\]/g, '_'));
  await new File(file.uri).copy(copy, { overwrite: true });
  await showPhoneSheet(() => shareAsync(copy.uri, { mimeType: file.mimeType, dialogTitle }));
  return true;
}
