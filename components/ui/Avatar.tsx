/*
 * Stacks two images in a clipped circle whose radius is half its size, so 40 gives 20. A null,
 * undefined or empty url leaves only the default picked by gender.
 */
import { Image, StyleSheet, View } from 'react-native';
import { type DefaultAvatarGender, getDefaultAvatarSource } from '@/lib/default-avatar';

type Props = { url?: string | null; gender?: DefaultAvatarGender; size: number };

/** A person's picture, over the shipped one that shows until it is there. */
export const Avatar = ({ url, gender = 'female', size }: Props) => (
  <View style={[styles.circle, { width: size, height: size, borderRadius: size / 2 }]}>
    <Image source={getDefaultAvatarSource(gender)} style={styles.fill} />
    {url ? <Image source={{ uri: url }} style={styles.fill} /> : null}
  </View>
);

/**
 * Without the clipping, the square images would show past the round edge.
 */
const styles = StyleSheet.create({
  circle: { overflow: 'hidden' },
  fill: { ...StyleSheet.absoluteFill, width: '100%', height: '100%' },
});
