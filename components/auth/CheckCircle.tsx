import { StyleSheet, View } from 'react-native';
import { Icon } from '@/components/ui';

/** A round box, black when ticked. */
export const CheckCircle = ({ on }: { on: boolean }) => (
  <View style={[styles.circle, on && styles.on]}>
    {on ? <Icon name="checkmark" size={13} color="#ffffff" /> : null}
  </View>
);

const styles = StyleSheet.create({
  circle: {
    width: 18,
    height: 18,
    borderRadius: 9,
    borderWidth: 1,
    borderColor: '#cbd5e1',
    alignItems: 'center',
    justifyContent: 'center',
  },
  on: { borderColor: '#000000', backgroundColor: '#000000' },
});
