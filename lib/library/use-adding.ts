import { uploadContentFile } from '@/lib/api/library';
import { alert, menu } from '@/lib/platform/dialog';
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

/** Puts files of the phone, and new folders, into a folder or at the top of the library. */
export function useAdding(folder_id: number | null, onUploaded: () => void, nameFolder: () => void) {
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
      if (!file) return;
      const verdict = precheckPickedFile(file, getCurrentLimitBytes(categorizeUploadFile(file)));
      if (verdict.ok) await send(file);
      else alert('上传失败', verdict.message);
    },
    { failed: '上传失败' },
  );
  const add = () =>
    menu('添加', [
      { label: '+ 添加文件（本地）', value: upload },
      { label: folder_id ? '+ 新建子文件夹' : '+ 新建文件夹', value: nameFolder },
    ]);
  return { uploading, add };
}
