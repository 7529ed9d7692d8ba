/*
 * Draws unmoving placeholder blocks for a card, a list row and a grid of square tiles. Their
 * default colours come mostly from the palette of the scheme in force, and a colour given by the
 * caller goes before them. They load nothing and keep no state, so the caller decides how long
 * they stand.
 */
import { StyleSheet, View } from 'react-native';
import { useColorScheme, usePalette } from '@/lib/theme/use-theme';

type Size = `${number}%`;
const places = (count: number) => Array.from({ length: count }, (_, place) => place);

type CardProps = { height?: number; lineCount?: number; borderRadius?: number; backgroundColor?: string };

/**
 * With lines, `height` is ignored and the card is sized to fit its bars: 14 of padding above and
 * below, 12 for each bar and 10 between bars. Three lines give 28 + 36 + 20 = 84. The sum repeats
 * the numbers in `padded` and `cardBar`, so change them together.
 */
export function CardSkeleton({ height = 96, lineCount = 0, borderRadius = 12, backgroundColor }: CardProps) {
  const { border } = usePalette();
  // Zero and negative counts both give the plain block; a negative one would otherwise reach the
  // height sum below.
  const lines = lineCount > 0 ? lineCount : 0;
  return (
    <View
      style={[
        styles.card,
        {
          borderRadius,
          backgroundColor: backgroundColor ?? border,
          height: lines ? 28 + 12 * lines + 10 * (lines - 1) : height,
        },
        lines > 0 && styles.padded,
      ]}
    >
      {places(lines).map((line) => (
        <View key={line} style={[styles.cardBar, { width: line === lines - 1 ? '72%' : '100%' }]} />
      ))}
    </View>
  );
}

type RowProps = { showAvatar?: boolean; lineCount?: number; backgroundColor?: string; lineColor?: string };

/**
 * Shows one bar, or a second, shorter one as well for any `lineCount` above 1.
 */
export function ListRowSkeleton({ showAvatar = true, lineCount = 2, backgroundColor, lineColor }: RowProps) {
  const { cardBackground, border } = usePalette();
  const row = useColorScheme() === 'dark' ? cardBackground : '#f3f4f6';
  const line = lineColor ?? border;
  const bar = (width: Size) => ({ width, backgroundColor: line });
  return (
    <View style={[styles.row, { backgroundColor: backgroundColor ?? row }]}>
      {showAvatar ? <View style={[styles.avatar, { backgroundColor: line }]} /> : null}
      <View style={styles.bars}>
        <View style={[styles.bar, bar('85%')]} />
        {lineCount > 1 ? <View style={[styles.bar, bar('55%')]} /> : null}
      </View>
    </View>
  );
}

type GridProps = {
  columns?: number;
  rows?: number;
  gap?: number;
  itemSize?: number;
  backgroundColor?: string;
};

/**
 * The tiles wrap, so `columns` sets only their number, and the parent's width decides how many
 * stand in a row. Four of the default size need 4 × 72 + 3 × 12 + 8 of side padding = 332.
 */
export function WidgetGridSkeleton({
  columns = 4,
  rows = 2,
  gap = 12,
  itemSize = 72,
  backgroundColor,
}: GridProps) {
  const { border } = usePalette();
  const tile = { width: itemSize, height: itemSize, backgroundColor: backgroundColor ?? border };
  return (
    <View style={[styles.grid, { gap }]}>
      {places(columns * rows).map((place) => (
        <View key={place} style={[styles.tile, tile]} />
      ))}
    </View>
  );
}

const styles = StyleSheet.create({
  card: { width: '100%' },
  padded: { padding: 14, gap: 10, justifyContent: 'center' },
  cardBar: { height: 12, borderRadius: 6, backgroundColor: 'rgba(255,255,255,0.55)' },
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    marginBottom: 8,
    paddingVertical: 12,
    paddingHorizontal: 16,
    borderRadius: 12,
  },
  avatar: { width: 44, height: 44, borderRadius: 10 },
  bars: { flex: 1, gap: 8 },
  bar: { height: 10, borderRadius: 5 },
  grid: { flexDirection: 'row', flexWrap: 'wrap', paddingHorizontal: 4 },
  tile: { borderRadius: 14 },
});
