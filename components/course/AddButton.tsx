import { StyleSheet, Text } from 'react-native';
import { Icon, type IconName, Tap } from '@/components/ui';
import { usePalette } from '@/lib/theme/use-theme';

type Props = { icon: IconName; title: string; onPress: () => void; dashed?: boolean };

export function AddButton({ icon, title, onPress, dashed }: Props) {
  const { accentText } = usePalette();
  return (
    <Tap onPress={onPress} style={[styles.button, dashed && [styles.dashed, { borderColor: accentText }]]}>
      <Icon name={icon} size={17} color={accentText} />
      <Text style={[styles.title, { color: accentText }]}>{title}</Text>
    </Tap>
  );
}

const styles = StyleSheet.create({
  button: { minHeight: 44, flexDirection: 'row', alignItems: 'center', justifyContent: 'center', gap: 6 },
  dashed: { borderWidth: 1, borderStyle: 'dashed', borderRadius: 12 },
  title: { fontSize: 14, fontWeight: '600' },
});
