import { getDocumentAsync } from 'expo-document-picker';
import type { LocalFile } from './form-file';
import { showPhoneSheet } from './phone-sheet';

export type PickedFile = LocalFile & { size?: number };

/** One file of the phone, or null when the learner turned away. Without types every file can be picked. */
export async function pickDocumentForAiCreate(mimeTypes: string[] = []): Promise<PickedFile | null> {
  const type = mimeTypes.length ? mimeTypes : '*/*';
  const { assets } = await showPhoneSheet(() => getDocumentAsync({ type }));
  const [file] = assets ?? [];
  return file
    ? { uri: file.uri, name: file.name, type: file.mimeType || 'application/octet-stream', size: file.size }
    : null;
}
