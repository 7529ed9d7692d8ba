import { StyleSheet, View } from 'react-native';
import { CardSkeleton } from './skeletons';

type Props = {
  heights: number[];
  /** What holds it keeps it from the edges already. */
  isInset?: boolean;
};

/** Stands where cards or rows are on their way, each as high as told. */
export const WaitingCards = ({ heights, isInset }: Props) => (
  <View aria-label="加载中" style={[styles.cards, !isInset && styles.page]}>
    {heights.map((height, place) => (
      // biome-ignore lint/suspicious/noArrayIndexKey: they never move.
      <CardSkeleton key={place} height={height} />
    ))}
  </View>
);

const styles = StyleSheet.create({ cards: { gap: 12 }, page: { padding: 16 } });
