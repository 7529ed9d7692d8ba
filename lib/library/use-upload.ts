import { uploadContentFile } from '@/lib/api/library';
import { pickDocumentForAiCreate } from '@/lib/platform/document-picker';
import type { LocalFile } from '@/lib/platform/form-file';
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
      await uploadContentFile({ file, folder_id });
      onUploaded();
    },
    { failed: '上传失败' },
  );
  const { run: upload } = useBusy(
    async () => {
      const file = await pickDocumentForAiCreate(TYPES);
      if (file) await send(file);
    },
    { failed: '上传失败' },
  );
  return { uploading, upload };
}
