/*
 * Draws the questions of a round as numbered cells in a grid. ResultGrid turns each grid position
 * into a place, asks the practice for that place's mark and hands both to Cell, which picks its
 * colours by shape and mark. A press travels back out as the place, not as the number shown.
 */
import type { ComponentProps } from 'react';
import { StyleSheet, Text } from 'react-native';
import { NumberGrid } from '@/components/study/NumberGrid';
import { Tap } from '@/components/ui';
import { usePracticeLook } from '@/lib/practice/look';
import type { QuestionPractice } from '@/lib/practice/use-question-practice';

/**
 * The words end up in a cell's label, as in "3 答对". The keys also type the mark of a Cell, so a
 * new one needs a colour under both shapes.
 */
const MARKS = { correct: '答对', wrong: '答错', answered: '已答', open: '未答' };
/**
 * Both the grid's cell size and the drawn cell read this, so the layout and the picture stay in
 * step.
 */
const CELL = 44;
const GAPS = { square: 10, dot: 12 };

type Props = Pick<ComponentProps<typeof NumberGrid>, 'head' | 'foot' | 'side' | 'rowStyle'> & {
  practice: Pick<QuestionPractice, 'places' | 'markAt'>;
  /** Squares in the page's colours, or dots in those of the answer sheet. */
  shape: keyof typeof GAPS;
  /** The question to mark as the one being looked at. */
  current?: number;
  onPress: (place: number) => void;
};

/** Every question of the round by its number, coloured by its verdict. */
export function ResultGrid({ practice, shape, current, onPress, ...grid }: Props) {
  // Places and positions differ: with places [4, 7, 9] and current 7, the grid opens at position 1
  // and that cell reads 2.
  const { places, markAt } = practice;
  return (
    <NumberGrid
      count={places.length}
      size={CELL}
      gap={GAPS[shape]}
      openAt={current === undefined ? 0 : places.indexOf(current)}
      renderCell={(at) => {
        // The count is places.length, so the fallback matters only for a position outside the
        // list.
        const place = places[at] ?? 0;
        return (
          <Cell
            key={place}
            number={at + 1}
            mark={markAt(place) ?? 'open'}
            shape={shape}
            isCurrent={place === current}
            onPress={() => onPress(place)}
          />
        );
      }}
      {...grid}
    />
  );
}

type CellProps = Pick<Props, 'shape'> & {
  number: number;
  mark: keyof typeof MARKS;
  isCurrent: boolean;
  onPress: () => void;
};

function Cell({ number, mark, shape, isCurrent, onPress }: CellProps) {
  const { cardColor, borderColor, themePrimary, paper } = usePracticeLook();
  const answered = { fill: themePrimary, edge: themePrimary, color: '#ffffff' };
  // The table is indexed by shape, then by mark: a dot without an answer takes the paper's card,
  // edge and ink, while a square takes the card and border colours.
  const { fill, edge, color } = {
    square: {
      correct: { fill: '#10b981', edge: '#10b981', color: '#ffffff' },
      wrong: { fill: '#fb7185', edge: '#fb7185', color: '#ffffff' },
      answered,
      open: { fill: cardColor, edge: borderColor, color: '#64748b' },
    },
    dot: {
      correct: { fill: '#10b981', edge: '#10b981', color: '#ffffff' },
      wrong: { fill: '#ff5a5f', edge: '#ff5a5f', color: '#ffffff' },
      answered,
      open: { fill: paper.card, edge: paper.edge, color: paper.ink },
    },
  }[shape][mark];
  // Being current changes the edge and the number's colour but not the fill, so the verdict can
  // still be read.
  return (
    <Tap
      label={`${number} ${MARKS[mark]}`}
      aria-current={isCurrent || undefined}
      onPress={onPress}
      style={[
        styles.cell,
        styles[shape],
        { backgroundColor: fill, borderColor: isCurrent ? themePrimary : edge },
        isCurrent && styles.current,
      ]}
    >
      <Text
        style={[
          styles.number,
          { color: isCurrent ? paper.strong : color },
          isCurrent && styles.currentNumber,
        ]}
      >
        {number}
      </Text>
    </Tap>
  );
}

/**
 * The dot's radius of 22 is half of CELL, which makes it a circle; change the two together.
 */
const styles = StyleSheet.create({
  cell: { width: CELL, height: CELL, alignItems: 'center', justifyContent: 'center', borderWidth: 1 },
  square: { borderRadius: 10 },
  dot: { borderRadius: 22 },
  current: { borderWidth: 2 },
  number: { fontSize: 16, fontWeight: '600' },
  currentNumber: { fontWeight: '700' },
});
