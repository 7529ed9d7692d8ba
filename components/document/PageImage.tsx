import { Image, type ImageStyle, type StyleProp, StyleSheet } from 'react-native';
import { webAddress } from '@/lib/web-address';

/** Width to height of an upright sheet of paper. */
export const PAGE_RATIO = Math.SQRT1_2;

type Props = { uri: string; page: number; style?: StyleProp<ImageStyle> };

/** The picture of one page of a document. */
export function PageImage({ uri, page, style }: Props) {
  const address = webAddress(uri);
  return (
    <Image
      source={address ? { uri: address } : undefined}
      aria-label={`第 ${page} 页`}
      resizeMode="contain"
      style={[styles.page, style]}
    />
  );
}

const styles = StyleSheet.create({ page: { aspectRatio: PAGE_RATIO } });
