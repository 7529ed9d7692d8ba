import { type ReactElement, type ReactNode, useState } from 'react';
import { FlatList, type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';

type Props = {
  count: number;
  /** What stands at a place, counted from 0: as wide and high as `size`. */
  renderCell: (place: number) => ReactNode;
  size: number;
  gap: number;
  /** The place near which the list opens. */
  openAt?: number;
  /** What scrolls along, above and below. */
  head?: ReactElement;
  foot?: ReactElement;
  /** How much of the width `rowStyle` leaves free on either side. */
  side?: number;
  rowStyle?: StyleProp<ViewStyle>;
};

/** Everything in a round at a glance, row by row. There can be thousands. */
export function NumberGrid({
  count,
  renderCell,
  size,
  gap,
  openAt = 0,
  head,
  foot,
  side = 0,
  rowStyle,
}: Props) {
  const [width, setWidth] = useState(0);
  const height = size + gap;
  const perRow = Math.max(1, Math.floor((width - 2 * side + gap) / height));
  const rows = Array.from({ length: Math.ceil(count / perRow) }, (_, row) => row * perRow);
  return (
    <View
      onLayout={({ nativeEvent: { layout } }) => setWidth(layout.width)}
      style={[styles.window, head && styles.page]}
    >
      {width ? (
        <FlatList
          data={rows}
          keyExtractor={String}
          showsVerticalScrollIndicator={false}
          initialScrollIndex={head ? undefined : Math.floor(openAt / perRow)}
          getItemLayout={head ? undefined : (_, index) => ({ index, length: height, offset: index * height })}
          ListHeaderComponent={head}
          ListFooterComponent={foot}
          renderItem={({ item: from }) => (
            <View style={[styles.row, { gap, height }, rowStyle]}>
              {Array.from({ length: Math.min(perRow, count - from) }, (_, after) => renderCell(from + after))}
            </View>
          )}
        />
      ) : null}
    </View>
  );
}

const styles = StyleSheet.create({
  window: { flexShrink: 1 },
  page: { flexGrow: 1 },
  row: { flexDirection: 'row' },
});
