import { Image } from 'react-native';
import { loadable } from '@/lib/api/loadable';
import { useLoad } from './load';

const sizeOf = loadable(
  'size of a picture',
  (uri: string) =>
    new Promise<{ width: number; height: number }>((resolve, reject) => {
      Image.getSize(uri, (width, height) => resolve({ width, height }), reject);
    }),
);

/** How large a picture is by itself, so that its room can be kept. */
export const usePictureSize = (uri: string) => useLoad(sizeOf, uri, { once: true });
