import { Image, StyleSheet, View } from 'react-native';

type Props = { url?: string | null; size: number };

/** An assistant's picture, over the app's own that shows until it is there. */
export const AssistantAvatar = ({ url, size }: Props) => (
  <View style={[styles.circle, { width: size, height: size, borderRadius: size / 2 }]}>
    <Image source={require('@/assets/images/quorvellogo.jpg')} style={styles.fill} />
    {url ? <Image source={{ uri: url }} style={styles.fill} /> : null}
  </View>
);

const styles = StyleSheet.create({
  circle: { overflow: 'hidden' },
  fill: { ...StyleSheet.absoluteFill, width: '100%', height: '100%' },
});
