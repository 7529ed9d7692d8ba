import { useState } from 'react';
import { type DownloadedFile, downloadToCache } from '@/lib/api/download';
import { runDownloadAndShare } from '@/lib/downloads';
import { safeFilename } from '@/lib/file-names';
import { alertError } from '@/lib/platform/dialog';

/** Opens a PDF in whichever app the learner picks. It is fetched once for as long as the screen stands. */
export function useSharePdf(address: string, title: string) {
  const [kept, keep] = useState<DownloadedFile | null>(null);
  async function fetchOnce() {
    const file = kept ?? (await downloadToCache(address, `${safeFilename(title)}.pdf`));
    keep(file);
    return file;
  }
  return () =>
    runDownloadAndShare(fetchOnce, {
      mode: 'share',
      dialogTitle: '打开方式',
      onError: (error) => alertError('打开失败', error),
    });
}
