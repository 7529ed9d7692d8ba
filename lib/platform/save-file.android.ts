import {
  EncodingType,
  readAsStringAsync,
  StorageAccessFramework,
  writeAsStringAsync,
} from 'expo-file-system/legacy';
import type { DownloadedFile } from '@/lib/api/download';
import { showPhoneSheet } from './phone-sheet';

const { requestDirectoryPermissionsAsync, createFileAsync } = StorageAccessFramework;
const asBytes = { encoding: EncodingType.Base64 };

export async function saveFile({ uri, filename, mimeType }: DownloadedFile) {
  const folder = await showPhoneSheet(() => requestDirectoryPermissionsAsync());
  if (!folder.granted) return null;
  const bytes = await readAsStringAsync(uri, asBytes);
  const copy = await createFileAsync(folder.directoryUri, filename, mimeType || 'application/octet-stream');
  await writeAsStringAsync(copy, bytes, asBytes);
  return '所选目录';
}
