import { ScrollView, type StyleProp, StyleSheet, Text, View, type ViewStyle } from 'react-native';
import { type Palette, useColorScheme, usePalette } from '@/lib/theme/use-theme';
import { CountBadge } from './CountBadge';
import { Tap } from './Tap';

export type Option<Value> = {
  value: Value;
  label: string;
  /** Stands below it, smaller. */
  line?: string;
  /** How many there are of it. */
  count?: number;
  /** How much of it is new. */
  unread?: number;
};
type Props<Value> = {
  options: readonly Option<Value>[];
  /** A list where several can be chosen; then a press tells which one was meant. */
  value: Value | Value[];
  onChange: (value: Value) => void;
  /** Onto further lines, in place of one that scrolls. */
  wrap?: boolean;
  accent?: string;
  /** The chosen one stands out by its surface, in place of its edge. */
  filled?: boolean;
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
  filled,
  inset = 0,
  style,
}: Props<Value>) {
  const isList = Array.isArray(value);
  const chips = options.map((option) => (
    <Chip
      key={option.value}
      {...option}
      role={isList ? 'checkbox' : 'radio'}
      picked={isList ? value.includes(option.value) : option.value === value}
      accent={accent}
      filled={filled}
      onPress={() => onChange(option.value)}
    />
  ));
  if (wrap)
    return (
      <View role={isList ? 'group' : 'radiogroup'} style={[styles.row, styles.wrap, style]}>
        {chips}
      </View>
    );
  return (
    <ScrollView
      horizontal
      keyboardShouldPersistTaps="handled"
      role={isList ? 'group' : 'radiogroup'}
      showsHorizontalScrollIndicator={false}
      style={[styles.scroll, { marginHorizontal: -inset }]}
      contentContainerStyle={[styles.row, styles.room, { paddingHorizontal: inset }, style]}
    >
      {chips}
    </ScrollView>
  );
}

type ChipProps = {
  label: string;
  line?: string;
  count?: number;
  picked: boolean;
  /** A button where a press opens something. */
  role: 'radio' | 'checkbox' | 'button';
  accent?: string;
  filled?: boolean;
  onPress: () => void;
};

export function Chip({ label, line, count, picked, role, accent, filled, onPress }: ChipProps) {
  const { color, ...surface } = useChipLook(accent, filled)(picked);
  return (
    <Tap
      role={role}
      aria-checked={role === 'button' ? undefined : picked}
      onPress={onPress}
      style={[styles.chip, surface]}
    >
      <Text style={[styles.label, { color }, picked && styles.picked]}>
        {label}
        {count === undefined ? null : <Text style={styles.count}> ({count})</Text>}
      </Text>
      {line ? <Text style={[styles.count, { color }]}>{line}</Text> : null}
    </Tap>
  );
}

function useChipLook(accent?: string, filled?: boolean) {
  const { cardBackground, softBackground, border, text, mutedIcon, accentText, primary } = usePalette();
  const plain = useColorScheme() === 'dark' ? '#1F2433' : '#F3F4F8';
  return (picked: boolean) => {
    if (filled) {
      const fill = accent ?? primary;
      return picked
        ? { backgroundColor: fill, borderColor: fill, color: '#ffffff' }
        : { backgroundColor: plain, borderColor: border, color: mutedIcon };
    }
    const color = accent ?? accentText;
    return picked
      ? { backgroundColor: softBackground, borderColor: color, color }
      : { backgroundColor: cardBackground, borderColor: border, color: text };
  };
}

type SegmentsProps<Value> = Omit<Props<Value>, 'wrap' | 'inset' | 'filled' | 'value'> & {
  value: Value;
  /** Where a page has colours of its own. */
  colors?: Partial<Pick<Palette, 'softBackground' | 'raised' | 'text' | 'mutedIcon'>>;
};

/** One choice out of two or three that share a line evenly. */
export function Segments<Value extends string | number>({
  options,
  value,
  onChange,
  colors,
  style,
}: SegmentsProps<Value>) {
  const { softBackground, raised, text, mutedIcon } = { ...usePalette(), ...colors };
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
            style={[styles.segment, picked && { backgroundColor: raised }]}
          >
            <Text style={[styles.label, { color: picked ? text : mutedIcon }, picked && styles.picked]}>
              {option.label}
            </Text>
            <CountBadge count={option.unread ?? 0} />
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
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 16,
    borderWidth: 1,
    paddingHorizontal: 14,
    paddingVertical: 4,
  },
  label: { fontSize: 13 },
  picked: { fontWeight: '600' },
  count: { fontSize: 11 },
  segments: { flexDirection: 'row', borderRadius: 10, padding: 3 },
  segment: {
    flex: 1,
    minHeight: 32,
    flexDirection: 'row',
    gap: 5,
    borderRadius: 8,
    borderWidth: 1,
    borderColor: 'transparent',
    alignItems: 'center',
    justifyContent: 'center',
  },
});
