import { type ReactElement, useState } from 'react';
import { FlatList, type StyleProp, StyleSheet, Text, View, type ViewStyle } from 'react-native';
import { Tap } from '@/components/ui';
import { usePracticeLook } from '@/lib/practice/look';
import type { QuestionPractice } from '@/lib/practice/use-question-practice';

const VERDICTS = { correct: '答对', wrong: '答错', open: '未答' };

type Props = {
  practice: Pick<QuestionPractice, 'places' | 'questionResults'>;
  /** Squares in the page's colours, or dots that are light in every theme. */
  shape: keyof typeof GAPS;
  /** The question to mark as the one being looked at, near which the list opens. */
  current?: number;
  onPress: (place: number) => void;
  /** What scrolls along, above and below. */
  head?: ReactElement;
  foot?: ReactElement;
  /** How much of the width `rowStyle` leaves free on either side. */
  side?: number;
  rowStyle?: StyleProp<ViewStyle>;
};
const CELL = 44;
const GAPS = { square: 10, dot: 12 };

/** Every question of the round by its number, coloured by its verdict. There can be thousands. */
export function ResultGrid({ practice, shape, current, onPress, head, foot, side = 0, rowStyle }: Props) {
  const { places, questionResults } = practice;
  const [width, setWidth] = useState(0);
  const height = CELL + GAPS[shape];
  const perRow = Math.max(1, Math.floor((width - 2 * side + GAPS[shape]) / height));
  const rows = Array.from({ length: Math.ceil(places.length / perRow) }, (_, row) => row * perRow);
  const at = current === undefined ? 0 : places.indexOf(current);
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
          initialScrollIndex={head ? undefined : Math.floor(at / perRow)}
          getItemLayout={head ? undefined : (_, index) => ({ index, length: height, offset: index * height })}
          ListHeaderComponent={head}
          ListFooterComponent={foot}
          renderItem={({ item: from }) => (
            <View style={[styles.row, { gap: GAPS[shape], height }, rowStyle]}>
              {places.slice(from, from + perRow).map((place, after) => (
                <Cell
                  key={place}
                  number={from + after + 1}
                  verdict={questionResults[place] ?? 'open'}
                  shape={shape}
                  isCurrent={place === current}
                  onPress={() => onPress(place)}
                />
              ))}
            </View>
          )}
        />
      ) : null}
    </View>
  );
}

type CellProps = Pick<Props, 'shape'> & {
  number: number;
  verdict: keyof typeof VERDICTS;
  isCurrent: boolean;
  onPress: () => void;
};

function Cell({ number, verdict, shape, isCurrent, onPress }: CellProps) {
  const { cardColor, borderColor, themePrimary } = usePracticeLook();
  const { fill, edge, color } = {
    square: {
      correct: { fill: '#10b981', edge: '#10b981', color: '#ffffff' },
      wrong: { fill: '#fb7185', edge: '#fb7185', color: '#ffffff' },
      open: { fill: cardColor, edge: borderColor, color: '#64748b' },
    },
    dot: {
      correct: { fill: '#10b981', edge: '#10b981', color: '#ffffff' },
      wrong: { fill: '#ff5a5f', edge: '#ff5a5f', color: '#ffffff' },
      open: { fill: '#ffffff', edge: '#e5e7eb', color: '#334155' },
    },
  }[shape][verdict];
  return (
    <Tap
      label={`${number} ${VERDICTS[verdict]}`}
      aria-current={isCurrent || undefined}
      onPress={onPress}
      style={[
        styles.cell,
        styles[shape],
        { backgroundColor: fill, borderColor: isCurrent ? themePrimary : edge },
        isCurrent && styles.current,
      ]}
    >
      <Text style={[styles.number, { color }, isCurrent && styles.currentNumber]}>{number}</Text>
    </Tap>
  );
}

const styles = StyleSheet.create({
  window: { flexShrink: 1 },
  page: { flexGrow: 1 },
  row: { flexDirection: 'row' },
  cell: { width: CELL, height: CELL, alignItems: 'center', justifyContent: 'center', borderWidth: 1 },
  square: { borderRadius: 10 },
  dot: { borderRadius: 22 },
  current: { borderWidth: 2 },
  number: { fontSize: 16, fontWeight: '600' },
  currentNumber: { color: '#111827', fontWeight: '700' },
});
