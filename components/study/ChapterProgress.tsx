import { StyleSheet, Text, View } from 'react-native';
import { useColorScheme, useTint } from '@/lib/theme/use-theme';

/** Cards take them in turn. */
const COLORS = [
  { fill: '#bfe8ff', arrow: '#81A5FC' },
  { fill: '#ece9ea', arrow: '#BBBBBB' },
  { fill: '#d6b4fb', arrow: '#B495F6' },
  { fill: '#ffd8ea', arrow: '#F9A1A7' },
  { fill: '#bcb6ff', arrow: '#978DFF' },
] as const;
export function useChapterColors(place: number) {
  const { fill, arrow } = COLORS[place % COLORS.length] ?? COLORS[0];
  return useTint({ fill, color: arrow });
}
const ON_CHAPTER = {
  light: { text: { color: '#11181C' }, hint: { color: '#475467' }, plate: 'rgba(255, 255, 255, 0.9)' },
  dark: { text: { color: '#ECEDEE' }, hint: { color: '#b6bfcc' }, plate: 'rgba(15, 17, 21, 0.6)' },
};
/** How words look on the card of a chapter, and what lies between it and things with colours of their own. */
export const useOnChapter = () => ON_CHAPTER[useColorScheme()];

type Props = {
  title: string;
  /** "3/10 题" */
  count: string;
  /** How much of it is done, from 0 to 1; more counts as all. */
  share: number;
  note: string;
};

/** What the card of a chapter says: its title, and how far the learner has come with it. */
export function ChapterProgress({ title, count, share, note }: Props) {
  const { text, hint, plate } = useOnChapter();
  return (
    <View style={styles.words}>
      <View style={styles.head}>
        <Text numberOfLines={1} style={[styles.title, text]}>
          {title}
        </Text>
        <Text style={[styles.count, text]}>{count}</Text>
      </View>
      <View style={[styles.bar, { backgroundColor: plate }]}>
        <View style={[styles.filled, { width: `${Math.min(100 * share, 100)}%` }]} />
      </View>
      <Text style={[styles.note, hint]}>{note}</Text>
    </View>
  );
}

const styles = StyleSheet.create({
  words: { flex: 1, gap: 10 },
  head: { flexDirection: 'row', alignItems: 'center', gap: 10 },
  title: { flex: 1, fontSize: 16, fontWeight: '700' },
  count: { fontSize: 13, fontWeight: '600' },
  bar: {
    width: '82%',
    height: 6,
    overflow: 'hidden',
    borderRadius: 3,
  },
  filled: { height: '100%', borderRadius: 3, backgroundColor: '#f8b332' },
  note: { fontSize: 12 },
});
