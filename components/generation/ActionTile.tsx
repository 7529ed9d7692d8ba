/*
 * Draws one coloured button with a glyph above its label. It holds no state: the parent says
 * whether it is busy or disabled, and a press goes straight back to it. The colours come from the
 * action's look by day and are worked out from its main colour by night.
 */
import { StyleSheet, Text } from 'react-native';
import { Icon, Spinner, Tap } from '@/components/ui';
import type { ActionLook } from '@/lib/generation/actions';
import { useColorScheme, usePalette } from '@/lib/theme/use-theme';

type Props = {
  look: ActionLook;
  /** What it began is on its way to the server. */
  busy: boolean;
  disabled: boolean;
  onPress: () => void;
};

/** Begins one kind of generation. */
export function ActionTile({ look, busy, disabled, onPress }: Props) {
  const { label, glyph, color, background, border } = look;
  const { text } = usePalette();
  const isNight = useColorScheme() === 'dark';
  // By night both shades are the main colour with an alpha appended, 2b for about 17% and 66 for
  // 40%, so color has to be written as #rrggbb.
  const surface = isNight
    ? { backgroundColor: `${color}2b`, borderColor: `${color}66` }
    : { backgroundColor: background, borderColor: border };
  return (
    <Tap label={label} disabled={disabled} busy={busy} onPress={onPress} style={[styles.tile, surface]}>
      {busy ? (
        <Spinner color={color} style={styles.spinner} />
      ) : (
        <Icon name={glyph} size={22} color={color} />
      )}
      <Text numberOfLines={1} style={[styles.label, { color: isNight ? text : color }]}>
        {label}
      </Text>
    </Tap>
  );
}

/**
 * The spinner is as high as the 22 of the icon it replaces, which keeps the label in place when
 * busy changes.
 */
const styles = StyleSheet.create({
  tile: {
    flex: 1,
    height: 68,
    gap: 5,
    alignItems: 'center',
    justifyContent: 'center',
    borderWidth: 1,
    borderRadius: 12,
  },
  spinner: { height: 22 },
  label: { fontSize: 13, fontWeight: '500' },
});
