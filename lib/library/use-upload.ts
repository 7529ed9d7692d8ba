import { uploadContentFile } from '@/lib/api/library';
import { pickDocumentForAiCreate } from '@/lib/platform/document-picker';
import type { LocalFile } from '@/lib/platform/form-file';
import { useBusy } from '@/lib/use-busy';
import { UPLOAD_TOKENS } from './upload-tokens';

const FAMILIES = ['pdf', 'word', 'ppt', 'excel', 'image'];
const TYPES = [
  ...FAMILIES.flatMap((family) => UPLOAD_TOKENS[family]?.mimeTypes ?? []),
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
