import { StyleSheet, Text, View } from 'react-native';

/** Cards take them in turn. They are light by night, too. */
const COLORS = [
  { fill: '#bfe8ff', arrow: '#81A5FC' },
  { fill: '#ece9ea', arrow: '#BBBBBB' },
  { fill: '#d6b4fb', arrow: '#B495F6' },
  { fill: '#ffd8ea', arrow: '#F9A1A7' },
  { fill: '#bcb6ff', arrow: '#978DFF' },
] as const;
export const chapterColors = (place: number) => COLORS[place % COLORS.length] ?? COLORS[0];
export const ON_CHAPTER = { text: '#11181C', hint: '#475467' };

type Props = {
  title: string;
  /** "3/10 题" */
  count: string;
  /** How much of it is done, from 0 to 1; more counts as all. */
  share: number;
  note: string;
};

/** What the card of a chapter says: its title, and how far the learner has come with it. */
export const ChapterProgress = ({ title, count, share, note }: Props) => (
  <View style={styles.words}>
    <View style={styles.head}>
      <Text numberOfLines={1} style={styles.title}>
        {title}
      </Text>
      <Text style={styles.count}>{count}</Text>
    </View>
    <View style={styles.bar}>
      <View style={[styles.filled, { width: `${Math.min(100 * share, 100)}%` }]} />
    </View>
    <Text style={styles.note}>{note}</Text>
  </View>
);

const styles = StyleSheet.create({
  words: { flex: 1, gap: 10 },
  head: { flexDirection: 'row', alignItems: 'center', gap: 10 },
  title: { flex: 1, fontSize: 16, fontWeight: '700', color: ON_CHAPTER.text },
  count: { fontSize: 13, fontWeight: '600', color: ON_CHAPTER.text },
  bar: {
    width: '82%',
    height: 6,
    overflow: 'hidden',
    borderRadius: 3,
    backgroundColor: 'rgba(255, 255, 255, 0.9)',
  },
  filled: { height: '100%', borderRadius: 3, backgroundColor: '#f8b332' },
  note: { fontSize: 12, color: ON_CHAPTER.hint },
});
