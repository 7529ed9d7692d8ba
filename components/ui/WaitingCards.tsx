import { StyleSheet, View } from 'react-native';
import { usePalette } from '@/lib/theme/use-theme';
import { CardSkeleton } from './skeletons';

/** Stands where cards or rows are on their way, each as high as told. */
export function WaitingCards({ heights }: { heights: number[] }) {
  const { border } = usePalette();
  return (
    <View aria-label="加载中" style={styles.page}>
      {heights.map((height, place) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: they never move.
        <CardSkeleton key={place} height={height} backgroundColor={border} />
      ))}
    </View>
  );
}

const styles = StyleSheet.create({ page: { gap: 12, padding: 16 } });
