import type { DownloadedFile } from '@/lib/api/download';
import { saveFile } from './save-file';
import { toast } from './toast';

/** Few browsers can hand a file on: it is downloaded, to be sent from there. */
export async function shareFile(file: DownloadedFile, _dialogTitle?: string) {
  toast(`已保存到${await saveFile(file)}，可以从那里分享`);
  return true;
}
