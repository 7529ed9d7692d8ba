import { Image, type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { ThemedText } from '@/components/ui';
import { usePatience } from '@/lib/use-patience';
import { webAddress } from '@/lib/web-address';

/** Width to height of an upright sheet of paper. */
export const PAGE_RATIO = Math.SQRT1_2;

type Props = { uri: string; page: number; style?: StyleProp<ViewStyle> };

/** The picture of one page of a document, which is asked for until it comes. */
export function PageImage({ uri, page, style }: Props) {
  const address = webAddress(uri);
  const { key, onError, onLoad, hasFailed } = usePatience();
  return (
    <View style={[styles.page, style]}>
      {hasFailed ? <ThemedText type="hint">加载失败，正在重试…</ThemedText> : null}
      <Image
        key={key}
        source={address ? { uri: address } : undefined}
        aria-label={`第 ${page} 页`}
        resizeMode="contain"
        onError={onError}
        onLoad={onLoad}
        style={StyleSheet.absoluteFill}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  page: { aspectRatio: PAGE_RATIO, alignItems: 'center', justifyContent: 'center' },
});
