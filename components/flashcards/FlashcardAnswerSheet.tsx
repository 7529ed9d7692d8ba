import { StyleSheet, Text, View } from 'react-native';
import { NumberGrid } from '@/components/study/NumberGrid';
import { BottomSheet, Icon, type IconName, Tap } from '@/components/ui';
import type { AnswerResult } from '@/lib/flashcards/round';
import type { FlashcardStudy } from '@/lib/flashcards/use-flashcard-study';
import { useStudyLook } from '@/lib/study/look';
import { useTint } from '@/lib/theme/use-theme';

type CellState = AnswerResult | 'current' | 'open';

const STATES: Record<CellState, { label: string; fill: string; edge: string; color: string }> = {
  known: { label: '已掌握', fill: '#d1fae5', edge: '#6ee7b7', color: '#065f46' },
  unknown: { label: '待复习', fill: '#fee2e2', edge: '#fca5a5', color: '#991b1b' },
  current: { label: '当前', fill: '#dbeafe', edge: '#93c5fd', color: '#1d4ed8' },
  skip: { label: '跳过', fill: '#faf5ff', edge: '#d8b4fe', color: '#6b21a8' },
  open: { label: '未翻', fill: '#f3f4f6', edge: '#e5e7eb', color: '#374151' },
};

const STATE_KEYS = Object.keys(STATES) as CellState[];

type Props = { study: FlashcardStudy; visible: boolean; onClose: () => void };

/** The whole round at a glance; a number leads to its card. */
export function FlashcardAnswerSheet({ study, ...sheet }: Props) {
  const { cardColor, textColor, accentText, themePrimary } = useStudyLook();
  const { cards, currentIndex, completed, answers, favoriteMap, knownCount, unknownCount } = study;
  const stateAt = (place: number): CellState =>
    place === currentIndex && !completed ? 'current' : (answers.get(place) ?? 'open');
  const afterwards = (work: () => void) => () => {
    sheet.onClose();
    work();
  };
  return (
    <BottomSheet label="答题卡" color={cardColor} {...sheet}>
      <View style={styles.page}>
        <View style={styles.counts}>
          <Count icon="albums-outline" color={themePrimary} text={`${cards.length} 张`} />
          <Count icon="checkmark-circle" color="#10b981" text={`${knownCount} 已掌握`} />
          <Count icon="close-circle" color="#ef4444" text={`${unknownCount} 待复习`} />
          <Count icon="bookmark-outline" color="#6b7280" text={`${answers.size} 已翻`} />
        </View>
        <View style={styles.actions}>
          {unknownCount ? (
            <Action
              title="只练未掌握"
              color="#d97706"
              edge="#fbbf24"
              onPress={afterwards(study.retryUnknown)}
            />
          ) : null}
          <Action
            title="全部重练"
            color={accentText}
            edge={themePrimary}
            onPress={afterwards(study.retryAll)}
          />
        </View>
        <Text role="heading" style={[styles.title, { color: textColor }]}>
          闪卡列表
        </Text>
        <View style={styles.grid}>
          <NumberGrid
            count={cards.length}
            size={CELL}
            gap={10}
            openAt={currentIndex}
            renderCell={(place) => (
              <Cell
                key={place}
                number={place + 1}
                state={stateAt(place)}
                isStarred={favoriteMap.has(cards[place]?.id ?? 0)}
                onPress={afterwards(() => study.goTo(place))}
              />
            )}
          />
        </View>
        <View style={styles.legend}>
          {STATE_KEYS.map((state) => (
            <Sign key={state} state={state} />
          ))}
        </View>
      </View>
    </BottomSheet>
  );
}

/** A state's colours, which by night are those of its words. */
function useStateLook(state: CellState) {
  const { edge, ...tint } = STATES[state];
  const { color, fill: backgroundColor } = useTint(tint);
  const { fill: borderColor } = useTint({ color: edge, fill: edge });
  return { color, frame: { backgroundColor, borderColor } };
}

function Sign({ state }: { state: CellState }) {
  const { textColor } = useStudyLook();
  return (
    <View style={styles.sign}>
      <View style={[styles.dot, useStateLook(state).frame]} />
      <Text style={[styles.small, { color: textColor }]}>{STATES[state].label}</Text>
    </View>
  );
}

function Count({ icon, color, text }: { icon: IconName; color: string; text: string }) {
  const { textColor } = useStudyLook();
  return (
    <View style={styles.count}>
      <Icon name={icon} size={20} color={color} />
      <Text style={[styles.small, { color: textColor }]}>{text}</Text>
    </View>
  );
}

type ActionProps = { title: string; color: string; edge: string; onPress: () => void };

const Action = ({ title, color, edge, onPress }: ActionProps) => (
  <Tap onPress={onPress} style={[styles.action, { borderColor: edge }]}>
    <Text style={[styles.actionTitle, { color }]}>{title}</Text>
  </Tap>
);

type CellProps = { number: number; state: CellState; isStarred: boolean; onPress: () => void };

function Cell({ number, state, isStarred, onPress }: CellProps) {
  const { color, frame } = useStateLook(state);
  const isCurrent = state === 'current';
  return (
    <Tap
      label={`${number} ${STATES[state].label}${isStarred ? ' 已收藏' : ''}`}
      aria-current={isCurrent || undefined}
      onPress={onPress}
      style={[styles.cell, frame]}
    >
      <Text style={[styles.number, isCurrent && styles.current, { color }]}>{number}</Text>
      {isStarred ? (
        <View style={styles.star}>
          <Icon name="star" size={12} color="#f59e0b" />
        </View>
      ) : null}
    </Tap>
  );
}

const CELL = 46;

const styles = StyleSheet.create({
  page: { flexShrink: 1, gap: 14, paddingTop: 14, paddingHorizontal: 16 },
  counts: { flexDirection: 'row' },
  count: { flex: 1, alignItems: 'center', gap: 4 },
  small: { fontSize: 12 },
  actions: { flexDirection: 'row', gap: 10 },
  action: {
    flex: 1,
    height: 42,
    alignItems: 'center',
    justifyContent: 'center',
    borderWidth: 1,
    borderRadius: 21,
  },
  actionTitle: { fontSize: 15, fontWeight: '600' },
  title: { fontSize: 15, fontWeight: '700' },
  grid: { flexShrink: 1, maxHeight: 320 },
  cell: {
    width: CELL,
    height: CELL,
    borderRadius: CELL / 2,
    borderWidth: 1,
    alignItems: 'center',
    justifyContent: 'center',
  },
  number: { fontSize: 15, fontWeight: '600' },
  current: { fontWeight: '800' },
  star: { position: 'absolute', right: 2, bottom: 2 },
  legend: { flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'center', columnGap: 14, rowGap: 6 },
  sign: { flexDirection: 'row', alignItems: 'center', gap: 5 },
  dot: { width: 12, height: 12, borderRadius: 6, borderWidth: 1 },
});
