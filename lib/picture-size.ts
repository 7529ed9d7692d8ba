import { Image } from 'react-native';
import { useLoad } from './load';

const sizeOf = (uri: string) =>
  new Promise<{ width: number; height: number }>((resolve, reject) => {
    Image.getSize(uri, (width, height) => resolve({ width, height }), reject);
  });

/** How large a picture is by itself, so that its room can be kept. */
export const usePictureSize = (uri: string) =>
  useLoad(['picture-size', uri], () => sizeOf(uri), { once: true });
