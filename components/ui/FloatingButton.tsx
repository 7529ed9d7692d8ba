import { StyleSheet } from 'react-native';
import { usePalette } from '@/lib/theme/use-theme';
import { Icon, type IconName } from './Icon';
import { Tap } from './Tap';

type Props = {
  icon: IconName;
  label: string;
  onPress: () => void /** How far from the lower edge. */;
  bottom?: number;
};

/** Lies over the end of a list: what the page is mostly there to begin. */
export function FloatingButton({ icon, label, onPress, bottom = 16 }: Props) {
  const { primary } = usePalette();
  return (
    <Tap label={label} onPress={onPress} style={[styles.button, { bottom, backgroundColor: primary }]}>
      <Icon name={icon} size={28} color="#ffffff" />
    </Tap>
  );
}

const styles = StyleSheet.create({
  button: {
    position: 'absolute',
    right: 16,
    width: 52,
    height: 52,
    borderRadius: 26,
    alignItems: 'center',
    justifyContent: 'center',
    boxShadow: '0 6px 16px rgba(15, 23, 42, 0.2)',
  },
});
