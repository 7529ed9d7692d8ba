import {
  type ImagePickerResult,
  launchCameraAsync,
  launchImageLibraryAsync,
  requestCameraPermissionsAsync,
} from 'expo-image-picker';
import { logger } from '@/lib/logger';
import { asItLies, type LocalFile } from './form-file';
import { showPhoneSheet } from './phone-sheet';

const PICTURE = { mediaTypes: 'images' as const, quality: 0.85 };

function fileOf({ assets }: ImagePickerResult): LocalFile | null {
  const [picture] = assets ?? [];
  if (!picture) return null;
  const { uri, fileName, mimeType, fileSize } = picture;
  return asItLies({
    uri,
    name: fileName || 'image.jpg',
    type: mimeType || 'image/jpeg',
    size: fileSize,
  });
}

/** A picture of the phone's library, or null when the learner turned away. */
export async function pickPicture() {
  try {
    return fileOf(await showPhoneSheet(() => launchImageLibraryAsync(PICTURE)));
  } catch (error) {
    // The library's own words are in English.
    logger.warn('选择图片失败', error);
    throw new Error('选择图片失败，请换一张图片');
  }
}

/** A new picture, or null when the learner turned away. */
export const takePicture = async () => fileOf(await showPhoneSheet(() => launchCameraAsync(PICTURE)));

export const mayUseCamera = async () => (await showPhoneSheet(requestCameraPermissionsAsync)).granted;
