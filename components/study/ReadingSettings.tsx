/*
 * Offers the two reading choices, text size and page colour, each as a group of radio buttons.
 * Neither keeps the selection: the current value comes in, a tap reports the new one through
 * `onChange`, and the mark moves once the parent passes that value back. The size choice brings
 * its own `PanelRow`, while the colour choice is a bare block with its own padding.
 */
import { StyleSheet, Text, View } from 'react-native';
import { Icon, type IconName, Tap } from '@/components/ui';
import { type FontSizeLevel, type ThemeMode, useStudyLook } from '@/lib/study/look';
import { PanelRow } from './DropPanel';

/**
 * The order here is the order on screen, from small to largest. The type checks each value but not
 * that all levels are listed, so a new level must be added by hand to be offered.
 */
const SIZES: { value: FontSizeLevel; label: string }[] = [
  { value: 'small', label: '小号' },
  { value: 'normal', label: '标准' },
  { value: 'large', label: '大号' },
  { value: 'xlarge', label: '较大' },
];
/**
 * Holds only icons; the names come from the caller through `labels`.
 */
const THEMES: { value: ThemeMode; icon: IconName }[] = [
  { value: 'day', icon: 'sunny-outline' },
  { value: 'night', icon: 'moon-outline' },
  { value: 'eye', icon: 'eye-outline' },
];

type SizeProps = { value: FontSizeLevel; onChange: (size: FontSizeLevel) => void };

/**
 * The chosen size is marked by colour and by weight for the eye, and by `aria-checked` for screen
 * readers. All three compare with the same value, so they can't disagree.
 */
export function FontSizeRow({ value: chosen, onChange }: SizeProps) {
  const { iconColor, accentText } = useStudyLook();
  return (
    <PanelRow label="字体大小">
      <View role="radiogroup" aria-label="字体大小" style={styles.sizes}>
        {SIZES.map(({ value, label }) => (
          <Tap key={value} role="radio" aria-checked={value === chosen} onPress={() => onChange(value)}>
            <Text
              style={[
                styles.size,
                { color: value === chosen ? accentText : iconColor },
                value === chosen && styles.picked,
              ]}
            >
              {label}
            </Text>
          </Tap>
        ))}
      </View>
    </PanelRow>
  );
}

type ThemeProps = {
  /**
   * A `Record` over all modes, so leaving out the name of one is a type error rather than an empty
   * label.
   */
  labels: Record<ThemeMode, string>;
  value: ThemeMode;
  onChange: (mode: ThemeMode) => void;
};

/**
 * Tapping the mode that is already chosen calls `onChange` again, so the handler should cope with
 * an unchanged value.
 */
export function ThemeChoice({ labels, value: chosen, onChange }: ThemeProps) {
  const { textColor } = useStudyLook();
  return (
    <View role="radiogroup" aria-label="页面颜色" style={styles.themes}>
      {THEMES.map(({ value, icon }) => (
        <Tap
          key={value}
          role="radio"
          aria-checked={value === chosen}
          onPress={() => onChange(value)}
          style={styles.theme}
        >
          <View style={[styles.circle, value === chosen && styles.pickedCircle]}>
            <Icon name={icon} size={18} color={value === chosen ? '#ffffff' : '#64748b'} />
          </View>
          <Text style={[styles.themeLabel, { color: textColor }]}>{labels[value]}</Text>
        </Tap>
      ))}
    </View>
  );
}

/**
 * The circles have fixed colours, unlike the labels beneath them, which follow the look. A radius
 * of 22 is half of 44, which makes them round.
 */
const styles = StyleSheet.create({
  sizes: { flexDirection: 'row', gap: 14 },
  size: { fontSize: 16, fontWeight: '500' },
  picked: { fontWeight: '700' },
  themes: { flexDirection: 'row', paddingVertical: 12 },
  theme: { flex: 1, alignItems: 'center', gap: 8 },
  circle: {
    width: 44,
    height: 44,
    borderRadius: 22,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: '#eef2f7',
  },
  pickedCircle: { backgroundColor: '#1d9bf0' },
  themeLabel: { fontSize: 14 },
});
