/*
 * Lets a screen pick a document on the phone and send it into one folder. Picking and checking run
 * in one busy task, which hands an accepted file to a second one for the sending. So `uploading`
 * follows the transfer alone, not the time the picker stands open.
 */
import { uploadContentFile } from '@/lib/api/library';
import { alert } from '@/lib/platform/dialog';
import { pickDocumentForAiCreate } from '@/lib/platform/document-picker';
import type { LocalFile } from '@/lib/platform/form-file';
import { categorizeUploadFile, precheckPickedFile } from '@/lib/upload-limits/rules';
import { getCurrentLimitBytes } from '@/lib/upload-limits/store';
import { useBusy } from '@/lib/use-busy';
import { FORMATS, type Format } from './formats';

const TYPES = [
  ...Object.values<Format>(FORMATS).flatMap(({ fromPhone, mediaTypes = [] }) =>
    fromPhone ? mediaTypes : [],
  ),
  'application/vnd.ms-powerpoint',
];

/** Sends a file of the phone into a folder. */
export function useUpload(folder_id: number, onUploaded: () => void) {
  const { busy: uploading, run: send } = useBusy(
    async (file: LocalFile) => {
      // A failed upload throws here, so `onUploaded` runs only once the call has succeeded.
      await uploadContentFile({ file, folder_id });
      onUploaded();
    },
    { failed: '上传失败' },
  );
  const { run: upload } = useBusy(
    async () => {
      // Leaving the picker without a file ends the task with no message.
      const file = await pickDocumentForAiCreate(TYPES);
      if (!file) return;
      const verdict = precheckPickedFile(file, getCurrentLimitBytes(categorizeUploadFile(file)));
      if (verdict.ok) await send(file);
      else alert('上传失败', verdict.message);
    },
    { failed: '上传失败' },
  );
  return { uploading, upload };
}
