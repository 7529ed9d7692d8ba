import { ScrollView, type StyleProp, StyleSheet, Text, View, type ViewStyle } from 'react-native';
import { type Palette, usePalette } from '@/lib/theme/use-theme';
import { Tap } from './Tap';

export type Option<Value> = { value: Value; label: string };
type Props<Value> = {
  options: readonly Option<Value>[];
  value: Value;
  onChange: (value: Value) => void;
  /** Onto further lines, in place of one that scrolls. */
  wrap?: boolean;
  accent?: string;
  /** How far it stands from the edge of the screen, to which it scrolls. */
  inset?: number;
  style?: StyleProp<ViewStyle>;
};

/** One choice out of a few, as a row of chips. */
export function ChipRow<Value extends string | number | null>({
  options,
  value,
  onChange,
  wrap,
  accent,
  inset = 0,
  style,
}: Props<Value>) {
  const { cardBackground, softBackground, border, text, accentText } = usePalette();
  const color = accent ?? accentText;
  const chips = options.map((option) => {
    const picked = option.value === value;
    return (
      <Tap
        key={option.value}
        role="radio"
        aria-checked={picked}
        onPress={() => onChange(option.value)}
        style={[
          styles.chip,
          {
            backgroundColor: picked ? softBackground : cardBackground,
            borderColor: picked ? color : border,
          },
        ]}
      >
        <Text style={[styles.label, { color: picked ? color : text }, picked && styles.picked]}>
          {option.label}
        </Text>
      </Tap>
    );
  });
  if (wrap)
    return (
      <View role="radiogroup" style={[styles.row, styles.wrap, style]}>
        {chips}
      </View>
    );
  return (
    <ScrollView
      horizontal
      role="radiogroup"
      showsHorizontalScrollIndicator={false}
      style={[styles.scroll, { marginHorizontal: -inset }]}
      contentContainerStyle={[styles.row, styles.room, { paddingHorizontal: inset }, style]}
    >
      {chips}
    </ScrollView>
  );
}

type SegmentsProps<Value> = Omit<Props<Value>, 'wrap' | 'inset'> & {
  /** Where a page has colours of its own. */
  colors?: Partial<Pick<Palette, 'softBackground' | 'cardBackground' | 'text' | 'mutedIcon'>>;
};

/** One choice out of two or three that share a line evenly. */
export function Segments<Value extends string | number>({
  options,
  value,
  onChange,
  colors,
  style,
}: SegmentsProps<Value>) {
  const { softBackground, cardBackground, text, mutedIcon } = { ...usePalette(), ...colors };
  return (
    <View role="tablist" style={[styles.segments, { backgroundColor: softBackground }, style]}>
      {options.map((option) => {
        const picked = option.value === value;
        return (
          <Tap
            key={option.value}
            role="tab"
            aria-selected={picked}
            onPress={() => onChange(option.value)}
            style={[styles.segment, picked && { backgroundColor: cardBackground }]}
          >
            <Text style={[styles.label, { color: picked ? text : mutedIcon }, picked && styles.picked]}>
              {option.label}
            </Text>
          </Tap>
        );
      })}
    </View>
  );
}

const styles = StyleSheet.create({
  // What scrolls is cut at its edges, and a finger needs more room than the chips are high.
  scroll: { flexGrow: 0, flexShrink: 0, marginVertical: -6 },
  room: { paddingVertical: 6 },
  row: { flexDirection: 'row', gap: 8 },
  wrap: { flexWrap: 'wrap' },
  chip: {
    minHeight: 32,
    justifyContent: 'center',
    borderRadius: 16,
    borderWidth: 1,
    paddingHorizontal: 14,
  },
  label: { fontSize: 13 },
  picked: { fontWeight: '600' },
  segments: { flexDirection: 'row', borderRadius: 10, padding: 3 },
  segment: { flex: 1, minHeight: 32, borderRadius: 8, alignItems: 'center', justifyContent: 'center' },
});
