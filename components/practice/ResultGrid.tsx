import { StyleSheet, Text, View } from 'react-native';
import { Tap } from '@/components/ui';
import { usePracticeLook } from '@/lib/practice/look';
import type { QuestionPractice } from '@/lib/practice/use-question-practice';

const VERDICTS = { correct: '答对', wrong: '答错', open: '未答' };

type Props = {
  practice: Pick<QuestionPractice, 'items' | 'questionResults'>;
  /** Squares in the page's colours, or dots that are light in every theme. */
  shape: 'square' | 'dot';
  /** The question to mark as the one being looked at. */
  current?: number;
  onPress: (index: number) => void;
};

/** Every question of the round by its number, coloured by its verdict. */
export function ResultGrid({ practice: { items, questionResults }, shape, current, onPress }: Props) {
  const { cardColor, borderColor, themePrimary } = usePracticeLook();
  const fills = {
    square: { correct: '#10b981', wrong: '#fb7185', open: cardColor },
    dot: { correct: '#10b981', wrong: '#ff5a5f', open: '#ffffff' },
  }[shape];
  const open = {
    square: { edge: borderColor, color: '#64748b' },
    dot: { edge: '#e5e7eb', color: '#334155' },
  }[shape];
  return (
    <View style={[styles.grid, styles[`${shape}s`]]}>
      {items.map(({ id }, index) => {
        const verdict = questionResults[index] ?? 'open';
        const isCurrent = index === current;
        const borderColor = isCurrent ? themePrimary : verdict === 'open' ? open.edge : fills[verdict];
        return (
          <Tap
            key={id}
            label={`${index + 1} ${VERDICTS[verdict]}`}
            aria-current={isCurrent || undefined}
            onPress={() => onPress(index)}
            style={[
              styles.cell,
              styles[shape],
              { backgroundColor: fills[verdict], borderColor },
              isCurrent && styles.current,
            ]}
          >
            <Text
              style={[
                styles.number,
                { color: verdict === 'open' ? open.color : '#ffffff' },
                isCurrent && styles.currentNumber,
              ]}
            >
              {index + 1}
            </Text>
          </Tap>
        );
      })}
    </View>
  );
}

const styles = StyleSheet.create({
  grid: { flexDirection: 'row', flexWrap: 'wrap' },
  squares: { gap: 10 },
  dots: { gap: 12 },
  cell: { width: 44, height: 44, alignItems: 'center', justifyContent: 'center', borderWidth: 1 },
  square: { borderRadius: 10 },
  dot: { borderRadius: 22 },
  current: { borderWidth: 2 },
  number: { fontSize: 16, fontWeight: '600' },
  currentNumber: { color: '#111827', fontWeight: '700' },
});
