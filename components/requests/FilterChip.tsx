import { StyleSheet, Text } from 'react-native';
import { Icon, type IconName, Tap } from '@/components/ui';
import { usePalette } from '@/lib/theme/use-theme';

type Props = {
  icon: IconName;
  label: string;
  isOn: boolean;
  role?: 'radio' | 'checkbox';
  onPress: () => void;
};

/** Narrows or orders a list at a press. */
export function FilterChip({ icon, label, isOn, role = 'radio', onPress }: Props) {
  const { accentText, mutedIcon, softBackground } = usePalette();
  const color = isOn ? accentText : mutedIcon;
  return (
    <Tap
      role={role}
      aria-checked={isOn}
      onPress={onPress}
      style={[styles.chip, isOn && { backgroundColor: softBackground }]}
    >
      <Icon name={icon} size={14} color={color} />
      <Text style={[styles.label, { color }]}>{label}</Text>
    </Tap>
  );
}

const styles = StyleSheet.create({
  chip: {
    minHeight: 30,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 3,
    borderRadius: 15,
    paddingHorizontal: 8,
  },
  label: { fontSize: 13, fontWeight: '600' },
});
