/*
 * Shows one page image enlarged over a dark veil, with its page number above and a close button in
 * the corner. The owner holds the state: a non-null image opens it, and onClose asks the owner to
 * clear it.
 */
import { StyleSheet, Text, View } from 'react-native';
import { Icon, Overlay, Tap, useSafeAreaInsets } from '@/components/ui';
import { PageImage } from './PageImage';

type Props = { image: { uri: string; pageNum: number } | null; onClose: () => void };

/** One page over everything; a tap anywhere puts it away. */
export function ImageLightbox({ image, onClose }: Props) {
  const { top, bottom, right } = useSafeAreaInsets();
  // Stands after the hook, which has to run whether or not there is an image.
  if (!image) return null;
  // Positions start from the safe area: with a top inset of 47 the close button sits at 55, the
  // badge at 63 and the picture at 103, clear of both. On the right the button keeps at least 20,
  // or the inset if larger.
  return (
    <Overlay visible onClose={onClose} label={`第 ${image.pageNum} 页`} veil="rgba(0, 0, 0, 0.92)">
      <View style={[styles.middle, { top: top + 56, bottom: bottom + 16 }]}>
        <PageImage uri={image.uri} page={image.pageNum} style={styles.picture} />
      </View>
      <View style={[styles.badge, { top: top + 16 }]}>
        <Text style={styles.number}>第 {image.pageNum} 页</Text>
      </View>
      <Tap
        label="关闭大图"
        onPress={onClose}
        style={[styles.close, { top: top + 8, right: Math.max(right, 20) }]}
      >
        <Icon name="close-circle" size={32} color="rgba(255, 255, 255, 0.85)" />
      </Tap>
    </Overlay>
  );
}

/**
 * The picture style unsets the aspect ratio that PageImage applies by default, so width and height
 * alone decide the box and the image is fitted inside it.
 */
const styles = StyleSheet.create({
  // Touches fall through to the veil, which closes.
  middle: {
    position: 'absolute',
    left: 0,
    right: 0,
    alignItems: 'center',
    pointerEvents: 'none',
  },
  picture: { width: '92%', height: '100%', aspectRatio: undefined },
  badge: {
    position: 'absolute',
    alignSelf: 'center',
    borderRadius: 999,
    paddingHorizontal: 14,
    paddingVertical: 6,
    backgroundColor: 'rgba(255, 255, 255, 0.15)',
    pointerEvents: 'none',
  },
  number: { color: '#ffffff', fontSize: 14, fontWeight: '600' },
  close: { position: 'absolute' },
});
