import { isAvailableAsync, shareAsync } from 'expo-sharing';
import type { DownloadedFile } from '@/lib/api/download';
import { copyNamed } from './named-copy';
import { showPhoneSheet } from './phone-sheet';

/** Hands a file to whichever app the learner picks. False where the phone has no way for that. */
export async function shareFile(file: DownloadedFile, dialogTitle = `分享 ${file.filename}`) {
  if (!(await isAvailableAsync())) return false;
  const copy = await copyNamed(file);
  await showPhoneSheet(() => shareAsync(copy.uri, { mimeType: file.mimeType, dialogTitle }));
  return true;
}
