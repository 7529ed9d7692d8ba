import { Directory } from 'expo-file-system';
import { StorageAccessFramework } from 'expo-file-system/legacy';
import type { DownloadedFile } from '@/lib/api/download';
import { copyNamed } from './named-copy';
import { showPhoneSheet } from './phone-sheet';

/** "讲义 (1).pdf" for "讲义.pdf". */
const numbered = (name: string, number: number) =>
  number ? name.replace(/(\.[^.]*)?$/, (ending) => ` (${number})${ending}`) : name;

/**
 * Copies it without ever holding it in memory. Android does so into a folder only: a file that was made there first
 * would be deleted before it is written. What the folder has already stays as it is.
 */
async function copyInto(folder: Directory, file: DownloadedFile, number = 0): Promise<void> {
  const copy = await copyNamed({ ...file, filename: numbered(file.filename, number) });
  try {
    await copy.copy(folder);
  } catch (error) {
    if (!/already exists/.test(String(error))) throw error;
    return copyInto(folder, file, number + 1);
  } finally {
    copy.delete();
  }
}

export async function saveFile(file: DownloadedFile) {
  const folder = await showPhoneSheet(() => StorageAccessFramework.requestDirectoryPermissionsAsync());
  if (!folder.granted) return null;
  await copyInto(new Directory(folder.directoryUri), file);
  return '所选目录';
}
