import { Image } from 'react-native';
import { loadable } from '@/lib/api/loadable';
import { useLoad } from './load';

export type PictureSize = { width: number; height: number };

const sizeOf = loadable(
  'size of a picture',
  (uri: string) =>
    new Promise<PictureSize>((resolve, reject) => {
      Image.getSize(uri, (width, height) => resolve({ width, height }), reject);
    }),
);

/** How large a picture is by itself, so that its room can be kept. */
export const usePictureSize = (uri: string) => useLoad(sizeOf, uri, { once: true });

const sizesOf = loadable('sizes of pictures', (uris: string[]) => Promise.all(uris.map(sizeOf)));

/** The same for pictures that are laid out together: all of them, or none. */
export const usePictureSizes = (uris: string[]) => useLoad(sizesOf, uris, { once: true });
