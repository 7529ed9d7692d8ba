import { StyleSheet, Text, View } from 'react-native';
import { Icon, Tap } from '@/components/ui';
import type { FlashcardGroup } from '@/lib/api/study-items';
import type { FlashcardGroupProgress } from '@/lib/api/study-records';

/** The rows take them in turn. */
const COLORS = [
  { fill: '#bfe8ff', arrow: '#81A5FC' },
  { fill: '#ece9ea', arrow: '#BBBBBB' },
  { fill: '#d6b4fb', arrow: '#B495F6' },
  { fill: '#ffd8ea', arrow: '#F9A1A7' },
  { fill: '#bcb6ff', arrow: '#978DFF' },
];

type Props = {
  group: FlashcardGroup;
  place: number;
  /** Absent where no card of it was answered yet. */
  progress?: FlashcardGroupProgress;
  onPress: () => void;
};

/** A chapter of a deck, and how well the learner knows it. */
export function ChapterRow({ group: { title, card_count }, place, progress, onPress }: Props) {
  const { fill, arrow } = COLORS[place % COLORS.length] ?? {};
  const { mastered_count = 0, studied_count = 0 } = progress ?? {};
  const share = card_count ? Math.min(100, (100 * mastered_count) / card_count) : 0;
  const counts = `已掌握 ${mastered_count} · 已学习 ${studied_count} · 共 ${card_count} 张`;
  return (
    <Tap label={`${title}，${counts}`} onPress={onPress} style={[styles.row, { backgroundColor: fill }]}>
      <View style={styles.words}>
        <View style={styles.head}>
          <Text numberOfLines={1} style={styles.title}>
            {title}
          </Text>
          <Text style={styles.count}>
            {mastered_count}/{card_count} 张
          </Text>
        </View>
        <View style={styles.bar}>
          <View style={[styles.filled, { width: `${share}%` }]} />
        </View>
        <Text style={styles.note}>{counts}</Text>
      </View>
      <Icon name="chevron-forward" size={20} color={arrow ?? ''} />
    </Tap>
  );
}

const DARK = '#11181C';

// The rows are light by night, too.
const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', gap: 8, borderRadius: 16, padding: 16 },
  words: { flex: 1, gap: 10 },
  head: { flexDirection: 'row', alignItems: 'center', gap: 10 },
  title: { flex: 1, fontSize: 16, fontWeight: '700', color: DARK },
  count: { fontSize: 13, fontWeight: '600', color: DARK },
  bar: {
    width: '82%',
    height: 6,
    overflow: 'hidden',
    borderRadius: 3,
    backgroundColor: 'rgba(255, 255, 255, 0.9)',
  },
  filled: { height: '100%', borderRadius: 3, backgroundColor: '#f8b332' },
  note: { fontSize: 12, color: '#475467' },
});
