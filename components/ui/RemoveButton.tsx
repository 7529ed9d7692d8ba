import { StyleSheet } from 'react-native';
import type { Removal } from '@/lib/removal';
import { useRemoving } from '@/lib/use-removing';
import { Icon } from './Icon';
import { Tap } from './Tap';

type Props = Removal & { onRemoved?: () => unknown };

/** Stands at the end of a row, and takes it out once the learner is sure. */
export function RemoveButton({ icon, label, onRemoved, ...removal }: Props) {
  const { busy, run } = useRemoving(removal, onRemoved);
  return (
    <Tap label={label} onPress={run} busy={busy} style={styles.button}>
      <Icon name={icon} size={20} color={busy ? '#cbd5e1' : '#dc2626'} />
    </Tap>
  );
}

const styles = StyleSheet.create({
  button: { alignSelf: 'stretch', justifyContent: 'center', paddingLeft: 4, paddingRight: 14 },
});
