/*
 * Asks for a file format, then downloads the deck in it and hands the file on for sharing. The
 * busy wrapper spans the question as well as the download.
 */
import { downloadDeck } from '@/lib/api/study-items';
import { runDownloadAndShare } from '@/lib/downloads';
import { choose } from '@/lib/platform/dialog';
import type { Question } from '@/lib/platform/questions';
import { useBusy } from '@/lib/use-busy';

const FORMATS: Question<string | null> = {
  title: '导出卡盒',
  message: '选择格式',
  choices: [
    { label: 'TXT', value: 'txt' },
    { label: 'Markdown', value: 'md' },
    { label: 'JSON', value: 'json' },
    { label: 'PDF', value: 'pdf' },
    { label: 'Anki（.apkg）', value: 'apkg' },
    { label: '取消', value: null, cancel: true },
  ],
};

/** Takes a deck home as a file of the learner's choice. */
export const useExportDeck = (content_id: number) =>
  useBusy(async () => {
    // Cancelling is a choice with the value null, so it ends here without a download.
    const format = await choose(FORMATS);
    if (format) await runDownloadAndShare(() => downloadDeck({ content_id, format }));
  });
