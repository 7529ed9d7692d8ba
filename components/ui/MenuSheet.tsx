/*
 * Lists actions in a bottom sheet, under an optional hint that stays put while the rows scroll.
 * The sheet itself takes visible, onClose, title and label untouched. The caller owns whether it
 * is open: a press only asks for closing through onClose.
 */
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { usePalette } from '@/lib/theme/use-theme';
import { Icon, type IconName } from './Icon';
import { BottomSheet } from './overlays';
import { Tap } from './Tap';
import { ThemedText } from './Themed';

type Props = {
  visible: boolean;
  onClose: () => void;
  title?: string;
  /** What it is, where no title says so. */
  label?: string;
  hint?: string;
  /**
   * Titles serve as keys, so no two rows of a menu may share one. The colour paints both icon and
   * title, while the hint keeps its own.
   */
  rows: { title: string; hint?: string; icon?: IconName; color?: string; onPress?: () => void }[];
};

/** What can be done here. Each row closes the menu before it does its own. */
export function MenuSheet({ hint, rows, ...sheet }: Props) {
  // The colour of rows that name none.
  const { text } = usePalette();
  return (
    <BottomSheet {...sheet}>
      {hint ? (
        <ThemedText type="hint" style={styles.hint}>
          {hint}
        </ThemedText>
      ) : null}
      <ScrollView>
        {rows.map(({ title, hint, icon, color = text, onPress }) => (
          <Tap
            key={title}
            label={[title, hint].filter(Boolean).join('，')}
            onPress={() => {
              sheet.onClose();
              // A row without an action of its own still closes the menu.
              onPress?.();
            }}
            style={styles.row}
          >
            {icon ? <Icon name={icon} size={20} color={color} /> : null}
            <View style={styles.words}>
              <Text style={[styles.title, { color }]}>{title}</Text>
              {hint ? (
                <ThemedText type="hint" style={styles.rowHint}>
                  {hint}
                </ThemedText>
              ) : null}
            </View>
          </Tap>
        ))}
      </ScrollView>
    </BottomSheet>
  );
}

const styles = StyleSheet.create({
  hint: { paddingHorizontal: 20, paddingVertical: 12 },
  row: {
    minHeight: 50,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    paddingHorizontal: 20,
    paddingVertical: 8,
  },
  words: { flex: 1, gap: 3 },
  title: { fontSize: 15 },
  rowHint: { fontSize: 12, lineHeight: 17 },
});
