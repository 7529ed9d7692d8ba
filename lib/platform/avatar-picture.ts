import { ImageManipulator, SaveFormat } from 'expo-image-manipulator';
import type { LocalFile } from './form-file';
import { pickPicture } from './picture-picker';

const SIDE = 512;

/** The middle of a picture that the learner picks, as small as an avatar may be. Null when they turned away. */
export async function pickAvatar(onPicked: () => void): Promise<LocalFile | null> {
  const picture = await pickPicture();
  if (!picture) return null;
  onPicked();
  const { width, height } = await ImageManipulator.manipulate(picture.uri).renderAsync();
  const side = Math.min(width, height);
  const square = await ImageManipulator.manipulate(picture.uri)
    .crop({
      originX: Math.floor((width - side) / 2),
      originY: Math.floor((height - side) / 2),
      width: side,
      height: side,
    })
    .resize({ width: SIDE, height: SIDE })
    .renderAsync();
  const { uri } = await square.saveAsync({ format: SaveFormat.JPEG, compress: 0.7 });
  return { uri, name: 'avatar.jpg', type: 'image/jpeg' };
}
