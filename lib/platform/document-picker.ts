import { getDocumentAsync } from 'expo-document-picker';
import type { LocalFile } from './form-file';

export type PickedFile = LocalFile & { size?: number };

/** One file of the phone, or null when the learner turned away. Without types every file can be picked. */
export async function pickDocumentForAiCreate(mimeTypes: string[] = []): Promise<PickedFile | null> {
  const { assets } = await getDocumentAsync({ type: mimeTypes.length ? mimeTypes : '*/*' });
  const [file] = assets ?? [];
  return file
    ? { uri: file.uri, name: file.name, type: file.mimeType || 'application/octet-stream', size: file.size }
    : null;
}
