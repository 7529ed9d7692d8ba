import {
  type ImagePickerResult,
  launchCameraAsync,
  launchImageLibraryAsync,
  requestCameraPermissionsAsync,
} from 'expo-image-picker';
import type { LocalFile } from './form-file';
import { showPhoneSheet } from './phone-sheet';

const PICTURE = { mediaTypes: 'images' as const, quality: 0.85 };

function fileOf({ assets }: ImagePickerResult): LocalFile | null {
  const [picture] = assets ?? [];
  if (!picture) return null;
  const { uri, fileName, mimeType, fileSize } = picture;
  return { uri, name: fileName || 'image.jpg', type: mimeType || 'image/jpeg', size: fileSize };
}

/** A picture of the phone's library, or null when the learner turned away. */
export const pickPicture = async () => fileOf(await showPhoneSheet(() => launchImageLibraryAsync(PICTURE)));

/** A new picture, or null when the learner turned away. */
export const takePicture = async () => fileOf(await showPhoneSheet(() => launchCameraAsync(PICTURE)));

export const mayUseCamera = async () => (await showPhoneSheet(requestCameraPermissionsAsync)).granted;
