import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { Pill, Tap, ThemedText } from '@/components/ui';
import { usePalette } from '@/lib/theme/use-theme';

const FEW = 6;
type Group = { title?: string; tags: string[]; faded?: boolean };

/** Names in groups; of each only the first, until one wants to see them all. */
export function TagList({ groups }: { groups: Group[] }) {
  const { accentText, softBackground } = usePalette();
  const [isWhole, setWhole] = useState(false);
  const total = groups.reduce((sum, { tags }) => sum + tags.length, 0);
  return (
    <>
      {groups.map(({ title, tags, faded }, place) =>
        tags.length ? (
          // biome-ignore lint/suspicious/noArrayIndexKey: the groups keep their places.
          <View key={place} style={styles.group}>
            {title ? <ThemedText type="hint">{title}</ThemedText> : null}
            <View style={[styles.tags, faded && styles.faded]}>
              {(isWhole ? tags : tags.slice(0, FEW)).map((tag) => (
                <Pill key={tag} label={tag} color={accentText} fill={softBackground} />
              ))}
            </View>
          </View>
        ) : null,
      )}
      {groups.some(({ tags }) => tags.length > FEW) ? (
        <Tap aria-expanded={isWhole} onPress={() => setWhole(!isWhole)} style={styles.more}>
          <ThemedText type="link" style={styles.moreText}>
            {isWhole ? '收起' : `展开全部（${total}）`}
          </ThemedText>
        </Tap>
      ) : null}
    </>
  );
}

const styles = StyleSheet.create({
  group: { gap: 6 },
  tags: { flexDirection: 'row', flexWrap: 'wrap', gap: 6 },
  faded: { opacity: 0.5 },
  more: { alignSelf: 'flex-start' },
  moreText: { fontSize: 13 },
});
