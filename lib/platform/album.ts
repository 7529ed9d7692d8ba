import { requestPermissionsAsync, saveToLibraryAsync } from 'expo-media-library/legacy';
import type { DownloadedFile } from '@/lib/api/download';
import { showPhoneSheet } from './phone-sheet';

/** Puts a picture among the phone's photos, and tells where that is. */
export async function savePhoto({ uri }: DownloadedFile) {
  const { granted } = await showPhoneSheet(() => requestPermissionsAsync(true));
  if (!granted) throw new Error('需要相册权限才能保存图片，请在系统设置中开启');
  await saveToLibraryAsync(uri);
  return '系统相册';
}
