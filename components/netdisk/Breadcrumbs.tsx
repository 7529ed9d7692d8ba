/*
 * Turns a folder's path into a row of steps, the root first, each of which opens its folder
 * through `onOpen`. The path comes from the caller, so the row changes only when a new one is
 * passed in. The last step is the folder shown and is marked by its colour.
 */
import { Fragment, useRef } from 'react';
import { ScrollView, StyleSheet, Text } from 'react-native';
import { Icon, Tap } from '@/components/ui';
import { joinPath, splitPath } from '@/lib/netdisk/entries';
import { usePalette } from '@/lib/theme/use-theme';

type Props = { path: string; onOpen: (path: string) => void };

/** The way from the root to the folder that is shown, which stays in sight; every step leads back. */
export function Breadcrumbs({ path, onOpen }: Props) {
  const { accentText, mutedIcon } = usePalette();
  // Needed to scroll to the end whenever the content changes its width, so that a deep path shows
  // its last folders and not the root.
  const row = useRef<ScrollView>(null);
  // Empty at the root, and then the home step itself is coloured as the current one.
  const parts = splitPath(path);
  const colorOf = (isHere: boolean) => (isHere ? accentText : mutedIcon);
  return (
    <ScrollView
      ref={row}
      horizontal
      onContentSizeChange={() => row.current?.scrollToEnd({ animated: false })}
      showsHorizontalScrollIndicator={false}
      style={styles.scroll}
      contentContainerStyle={styles.row}
    >
      <Tap onPress={() => onOpen('/')} style={styles.step}>
        <Icon name="home-outline" size={16} color={colorOf(!parts.length)} />
        <Text style={[styles.name, { color: colorOf(!parts.length) }]}>根目录</Text>
      </Tap>
      {parts.map((name, place) => {
        const isHere = place === parts.length - 1;
        // The path up to and including this step: with parts `a`, `b`, `c`, place 1 joins `a` and
        // `b`. It also serves as key, since two folders on the way may share a name but not a
        // path.
        const way = joinPath(parts.slice(0, place + 1));
        return (
          <Fragment key={way}>
            <Icon name="chevron-forward" size={14} color={mutedIcon} />
            <Tap onPress={() => onOpen(way)} style={styles.step}>
              <Text
                numberOfLines={1}
                style={[styles.name, { color: colorOf(isHere) }, isHere && styles.here]}
              >
                {name}
              </Text>
            </Tap>
          </Fragment>
        );
      })}
    </ScrollView>
  );
}

const styles = StyleSheet.create({
  scroll: { flexGrow: 0, flexShrink: 0 },
  row: { alignItems: 'center', gap: 4, paddingHorizontal: 16, paddingVertical: 6 },
  step: { minHeight: 32, flexDirection: 'row', alignItems: 'center', gap: 4 },
  name: { maxWidth: 120, fontSize: 13 },
  here: { fontWeight: '600' },
});
