import { StyleSheet, View } from 'react-native';
import { Button, CenterCard, Fields, TextField, ThemedText } from '@/components/ui';
import { isSent } from '@/lib/sending';
import { useBusy } from '@/lib/use-busy';

type Props = {
  visible: boolean;
  onClose: () => void;
  title: string;
  hint?: string;
  placeholder: string;
  most: number;
  multiline?: boolean;
  text: string;
  onChange: (text: string) => void;
  /** Closes the dialog itself, where there is nothing to object to. */
  save: (text: string) => Promise<unknown>;
};

/** Asks for one text. */
export function TextDialog({ visible, onClose, title, ...form }: Props) {
  return (
    <CenterCard visible={visible} title={title} onClose={() => isSent() || onClose()} stays>
      <Form label={title} onClose={onClose} {...form} />
    </CenterCard>
  );
}

type FormProps = Omit<Props, 'visible' | 'title'> & { label: string };

function Form({ label, hint, placeholder, most, multiline, text, onChange, save, onClose }: FormProps) {
  const saving = useBusy(save, { failed: '保存失败', otherwise: '请重试' });
  return (
    <Fields busy={saving.busy} style={styles.form}>
      {hint ? <ThemedText type="hint">{hint}</ThemedText> : null}
      <TextField
        bare
        autoFocus
        autoCorrect={false}
        label={label}
        placeholder={placeholder}
        most={most}
        multiline={multiline}
        counted={multiline}
        value={text}
        onChangeText={onChange}
        style={multiline && styles.lines}
      />
      <View style={styles.buttons}>
        <Button kind="soft" title="取消" disabled={saving.busy} onPress={onClose} style={styles.button} />
        <Button title="确定" busy={saving.busy} onPress={() => saving.run(text)} style={styles.button} />
      </View>
    </Fields>
  );
}

const styles = StyleSheet.create({
  form: { gap: 14 },
  lines: { minHeight: 120 },
  buttons: { flexDirection: 'row', gap: 12 },
  button: { flex: 1 },
});
