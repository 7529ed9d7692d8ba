import type { DownloadedFile } from '@/lib/api/download';
import { saveFile } from './save-file';

/** Few browsers can hand a file on: it is downloaded, to be sent from there. */
export async function shareFile(file: DownloadedFile, _dialogTitle?: string) {
  await saveFile(file);
  return true;
}
