import { type StyleProp, StyleSheet, Text, View, type ViewStyle } from 'react-native';
import { usePalette } from '@/lib/theme/use-theme';
import { Icon, type IconName } from './Icon';
import { Spinner } from './Spinner';
import { Tap } from './Tap';

type Props = {
  title: string;
  /** For those who don't see what stands around it. */
  label?: string;
  onPress: () => void;
  /** `main` for what the screen is there for, `soft` for what goes beside it, `danger` for what takes something away. */
  kind?: 'main' | 'soft' | 'danger';
  icon?: IconName;
  /** Ends in an arrow, for what opens a page. */
  leads?: boolean;
  busy?: boolean;
  disabled?: boolean;
  small?: boolean;
  style?: StyleProp<ViewStyle>;
};

export function Button({
  title,
  label = title,
  onPress,
  kind = 'main',
  icon,
  leads,
  busy,
  disabled,
  small,
  style,
}: Props) {
  const { primary, accentText, softBackground, danger } = usePalette();
  const { color, ...surface } = {
    main: { color: '#ffffff', backgroundColor: primary },
    soft: { color: accentText, backgroundColor: softBackground },
    danger: { color: danger, borderWidth: 1, borderColor: danger },
  }[kind];
  const glyph = small ? 15 : 18;
  return (
    <Tap
      onPress={onPress}
      disabled={disabled}
      busy={busy}
      label={label}
      style={[styles.button, small && styles.small, surface, style]}
    >
      {busy ? (
        <View style={icon ? { width: glyph } : styles.before}>
          <Spinner color={color} style={styles.wheel} />
        </View>
      ) : icon ? (
        <Icon name={icon} size={glyph} color={color} />
      ) : null}
      <Text numberOfLines={small ? 1 : 2} style={[styles.title, small && styles.smallTitle, { color }]}>
        {title}
      </Text>
      {leads ? <Icon name="chevron-forward" size={14} color={color} /> : null}
    </Tap>
  );
}

const styles = StyleSheet.create({
  button: {
    minHeight: 46,
    borderRadius: 12,
    paddingHorizontal: 18,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 6,
  },
  // In the room that is there already: a button that widens would move what stands around it.
  before: { width: 0, marginLeft: -8, marginRight: 2 },
  wheel: { transform: [{ scale: 0.6 }] },
  small: { minHeight: 34, borderRadius: 17, paddingHorizontal: 14 },
  title: { fontSize: 16, fontWeight: '600', flexShrink: 1, textAlign: 'center' },
  smallTitle: { fontSize: 13 },
});
