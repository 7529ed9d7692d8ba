import { Image, type ImageSourcePropType } from 'react-native';

export type PictureProps = { source: ImageSourcePropType; size: number };

/** A drawing that the app brings with it, in a square. */
export const Picture = ({ source, size }: PictureProps) => (
  <Image source={source} resizeMode="contain" style={{ width: size, height: size }} />
);
