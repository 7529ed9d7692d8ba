/*
 * Lays out tools in a row that scrolls sideways, each a pill that runs its `onPress`. The caller
 * decides which tools there are and when one is busy; nothing is remembered here.
 */
import type { ReactNode } from 'react';
import { ScrollView, StyleSheet, Text } from 'react-native';
import { Spinner, Tap } from '@/components/ui';
import { usePalette } from '@/lib/theme/use-theme';

/**
 * With "handled", a tap on a tool while the keyboard is up reaches the tool instead of only
 * closing the keyboard.
 */
export const ToolRow = ({ children }: { children: ReactNode }) => (
  <ScrollView
    horizontal
    keyboardShouldPersistTaps="handled"
    showsHorizontalScrollIndicator={false}
    style={styles.row}
    contentContainerStyle={styles.tools}
  >
    {children}
  </ScrollView>
);

type Props = {
  title: string;
  /** What it does, where the title is too short for that. */
  label?: string;
  kind?: 'plain' | 'main' | 'danger';
  busy?: boolean;
  onPress: () => void;
};

/** Something to do with the map. */
export function Tool({ title, label, kind = 'plain', busy, onPress }: Props) {
  const { cardBackground, softBackground, border, mutedIcon, primary, accentText, danger } = usePalette();
  // Hex alpha is appended to the palette's colours, which must therefore be six-digit hex: `55` is
  // about 33%, `40` about 25% and `14` about 8%.
  const looks = {
    plain: { color: mutedIcon, backgroundColor: cardBackground, borderColor: border },
    main: { color: accentText, backgroundColor: softBackground, borderColor: `${primary}55` },
    danger: { color: danger, backgroundColor: `${danger}14`, borderColor: `${danger}40` },
  };
  // `color` is for the title and the spinner; what remains is the style of the pill itself.
  const { color, ...surface } = looks[kind];
  return (
    <Tap label={label ?? title} busy={busy} onPress={onPress} style={[styles.tool, surface]}>
      {busy ? <Spinner color={color} style={styles.busy} /> : null}
      <Text style={[styles.title, { color }, busy && styles.waiting]}>{title}</Text>
    </Tap>
  );
}

const styles = StyleSheet.create({
  // What scrolls is cut at its edges, and a finger needs more room than the tools are high.
  row: { flexGrow: 0 },
  tools: { flexGrow: 1, justifyContent: 'center', gap: 8, paddingHorizontal: 12, paddingVertical: 6 },
  tool: {
    minHeight: 34,
    justifyContent: 'center',
    alignItems: 'center',
    borderWidth: 1,
    borderRadius: 17,
    paddingHorizontal: 14,
  },
  title: { fontSize: 13, fontWeight: '600' },
  busy: StyleSheet.absoluteFill,
  waiting: { opacity: 0.25 },
});
