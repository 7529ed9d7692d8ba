/*
 * Downloads by clicking a link that never joins the page, and answers without waiting for the
 * download to end.
 */
import type { DownloadedFile } from '@/lib/api/download';

export async function saveFile({ uri, filename }: DownloadedFile) {
  const link = document.createElement('a');
  link.href = uri;
  link.download = filename;
  link.click();
  return '下载目录';
}
