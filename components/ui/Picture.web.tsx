import type { ImageURISource } from 'react-native';
import type { PictureProps } from './Picture';

/** One element: the toolkit's image takes four, and measures itself. */
export const Picture = ({ source, size }: PictureProps) => (
  <img
    src={(source as ImageURISource).uri}
    alt=""
    loading="lazy"
    width={size}
    height={size}
    style={{ flexShrink: 0, objectFit: 'contain' }}
  />
);
