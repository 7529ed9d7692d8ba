/*
 * Draws a remove button that asks first, then runs the removal it was given and tells its owner.
 * The wording, icon and action all come in as props, so it knows nothing of what is removed.
 */
import { useState } from 'react';
import { StyleSheet } from 'react-native';
import { Icon, Tap } from '@/components/ui';
import type { Removal } from '@/lib/library/removal';
import { alertError, confirm } from '@/lib/platform/dialog';

type Props = Removal & { onRemoved?: () => void };

/** Stands at the end of a row, and takes it out once the learner is sure. */
export function RemoveButton({ icon, label, title, message, yes, remove, failed, onRemoved }: Props) {
  const [busy, setBusy] = useState(false);
  const press = async () => {
    if (!(await confirm(title, message, { yes, destructive: true }))) return;
    setBusy(true);
    try {
      await remove();
      onRemoved?.();
    } catch (error) {
      alertError(failed, error, failed);
      // Only a failure enables the button again. After a success it stays disabled, so the same
      // thing can't be removed twice.
      setBusy(false);
    }
  };
  return (
    <Tap label={label} onPress={press} disabled={busy} hitSlop={10} style={styles.button}>
      <Icon name={icon} size={20} color={busy ? '#cbd5e1' : '#dc2626'} />
    </Tap>
  );
}

const styles = StyleSheet.create({
  button: { alignSelf: 'stretch', justifyContent: 'center', paddingLeft: 4, paddingRight: 14 },
});
