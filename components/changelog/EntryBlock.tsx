/*
 * Shows one release note as a row: time and kind in a narrow column on the left, the words on the
 * right. It keeps no state and takes everything from the item, apart from the colours, which come
 * from the palette and from the kind of entry.
 */
import { StyleSheet, View } from 'react-native';
import { FoldableText, ThemedText } from '@/components/ui';
import type { ChangelogItem } from '@/lib/api/changelog';
import { typeDotColor } from '@/lib/changelog';
import { usePalette } from '@/lib/theme/use-theme';

/** One release note: when and what kind, and what has changed. */
export function EntryBlock({ item }: { item: ChangelogItem }) {
  const { mutedIcon } = usePalette();
  // Version, body and bullets are left out when they are missing or empty. Each bullet is keyed by
  // its own words, the bold part joined to the text, so two bullets of one note should not read
  // exactly alike.
  const { entry_type, type_label_zh, time_hhmm, title, version_tag, body, bullets } = item;
  return (
    <View style={styles.entry}>
      <View style={styles.side}>
        <ThemedText style={styles.time}>{time_hhmm}</ThemedText>
        <View style={styles.type}>
          <View style={[styles.dot, { backgroundColor: typeDotColor(entry_type) }]} />
          <ThemedText type="hint">{type_label_zh}</ThemedText>
        </View>
      </View>
      <View style={styles.words}>
        <ThemedText style={styles.title}>{title}</ThemedText>
        {version_tag ? <ThemedText type="hint">版本 {version_tag}</ThemedText> : null}
        {body ? <FoldableText text={body} style={[styles.body, { color: mutedIcon }]} /> : null}
        {bullets?.map(({ strong, text }) => (
          <ThemedText key={`${strong}${text}`} style={styles.body}>
            {'· '}
            {strong ? <ThemedText style={styles.strong}>{strong}: </ThemedText> : null}
            {text}
          </ThemedText>
        ))}
      </View>
    </View>
  );
}

/**
 * The fixed width of the side column makes the titles of successive entries start at the same
 * place, and digits of equal width keep the times aligned.
 */
const styles = StyleSheet.create({
  entry: { flexDirection: 'row', gap: 12, paddingVertical: 14 },
  side: { width: 60, gap: 4 },
  time: { fontSize: 14, fontWeight: '700', fontVariant: ['tabular-nums'] },
  type: { flexDirection: 'row', alignItems: 'center', gap: 5 },
  dot: { width: 8, height: 8, borderRadius: 4 },
  words: { flex: 1, gap: 4 },
  title: { fontSize: 15, fontWeight: '700' },
  body: { fontSize: 14, lineHeight: 22 },
  strong: { fontSize: 14, fontWeight: '700' },
});
