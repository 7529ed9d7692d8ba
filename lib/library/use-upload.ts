import { useState } from 'react';
import { uploadContentFile } from '@/lib/api/library';
import { alertError } from '@/lib/platform/dialog';
import { pickDocumentForAiCreate } from '@/lib/platform/document-picker';
import { UPLOAD_TOKENS } from './upload-tokens';

const FAMILIES = ['pdf', 'word', 'ppt', 'excel', 'image'];
const TYPES = [
  ...FAMILIES.flatMap((family) => UPLOAD_TOKENS[family]?.mimeTypes ?? []),
  'application/vnd.ms-powerpoint',
];

/** Sends a file of the phone into a folder. */
export function useUpload(folder_id: number, onUploaded: () => void) {
  const [uploading, setUploading] = useState(false);
  async function upload() {
    try {
      const file = await pickDocumentForAiCreate(TYPES);
      if (!file) return;
      setUploading(true);
      await uploadContentFile({ file, folder_id });
      onUploaded();
    } catch (error) {
      alertError('上传失败', error);
    }
    setUploading(false);
  }
  return { uploading, upload };
}
