/*
 * Draws one icon as a button. Tap gets the label, since the button shows no words of its own,
 * along with the disabled and busy states.
 */
import { StyleSheet } from 'react-native';
import { usePalette } from '@/lib/theme/use-theme';
import { Icon, type IconName } from './Icon';
import { Tap } from './Tap';

type Props = {
  icon: IconName;
  label: string;
  onPress: () => void;
  size?: number;
  color?: string;
  disabled?: boolean;
  busy?: boolean;
};

/**
 * The box stays 44 by 44 whatever the size, which only scales the icon.
 */
export function IconButton({ icon, label, onPress, size = 22, color, disabled, busy }: Props) {
  const { text } = usePalette();
  return (
    <Tap label={label} onPress={onPress} disabled={disabled} busy={busy} style={styles.button}>
      <Icon name={icon} size={size} color={color ?? text} />
    </Tap>
  );
}

const styles = StyleSheet.create({
  button: { width: 44, height: 44, alignItems: 'center', justifyContent: 'center' },
});
