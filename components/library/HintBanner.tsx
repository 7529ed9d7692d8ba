/*
 * Draws an icon and a text side by side on a tinted, thinly bordered band, with its colours picked
 * for the light or dark theme.
 */
import { StyleSheet, View } from 'react-native';
import { Icon, type IconName, ThemedText } from '@/components/ui';
import { useThemeColor } from '@/lib/theme/use-theme';

/** Says on a pale band what the learner can do here. */
export function HintBanner({ icon, text }: { icon: IconName; text: string }) {
  const backgroundColor = useThemeColor({ light: '#eef2ff', dark: '#232c4a' }, 'background');
  const borderColor = useThemeColor({ light: '#c7d2fe', dark: '#3a4675' }, 'icon');
  // No colours are given for either theme here, so this one falls to the theme's own tint.
  const accent = useThemeColor({}, 'tint');
  return (
    <View style={[styles.band, { backgroundColor, borderColor }]}>
      <Icon name={icon} size={18} color={accent} />
      <ThemedText style={styles.text}>{text}</ThemedText>
    </View>
  );
}

/**
 * The text takes the width that is left, so a long hint wraps beside the icon.
 */
const styles = StyleSheet.create({
  band: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 8,
    paddingHorizontal: 12,
    paddingVertical: 10,
    borderRadius: 12,
    borderWidth: StyleSheet.hairlineWidth,
  },
  text: { flex: 1, fontSize: 13, lineHeight: 19 },
});
