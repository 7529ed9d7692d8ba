import { StyleSheet } from 'react-native';
import { Icon, Tap, useSafeAreaInsets } from '@/components/ui';

/** The way out of a page without a bar, over its upper left corner. */
export function CloseCircle({ label, onPress }: { label: string; onPress: () => void }) {
  const { top } = useSafeAreaInsets();
  return (
    <Tap label={label} onPress={onPress} style={[styles.circle, { top: top + 8 }]}>
      <Icon name="close" size={22} color="#475569" />
    </Tap>
  );
}

const styles = StyleSheet.create({
  circle: {
    position: 'absolute',
    left: 16,
    width: 40,
    height: 40,
    borderRadius: 20,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: 'rgba(255, 255, 255, 0.85)',
    boxShadow: '0 2px 8px rgba(15, 23, 42, 0.08)',
  },
});
