/*
 * Shows a card with one multiline field and two buttons, cancel and confirm. The caller holds the
 * text: each change goes out through `onChange` and comes back as `text`, and confirming hands
 * that same `text` to `onSubmit`. Confirming neither checks the words nor closes the card, so
 * `onSubmit` has to do both.
 */
import { StyleSheet, View } from 'react-native';
import { Button, CenterCard, TextField } from '@/components/ui';

/** What is being written about a node. */
export type Writing = {
  node: { id: string; title: string };
  text: string;
  onChange: (text: string) => void;
  onClose: () => void;
};
type Props = Omit<Writing, 'node'> & {
  title: string;
  placeholder: string;
  yes: string;
  onSubmit: (text: string) => void;
};

/** Asks for the words of a node. */
export function TextCard({ title, placeholder, text, yes, onChange, onSubmit, onClose }: Props) {
  return (
    <CenterCard visible title={title} onClose={onClose}>
      <TextField
        bare
        autoFocus
        multiline
        label={title}
        placeholder={placeholder}
        most={MOST}
        value={text}
        onChangeText={onChange}
      />
      <View style={styles.buttons}>
        <Button kind="soft" title="取消" onPress={onClose} style={styles.button} />
        <Button title={yes} onPress={() => onSubmit(text)} style={styles.button} />
      </View>
    </CenterCard>
  );
}

/**
 * Read only when the card renders, by which time the module has run, so it may stand below its
 * use.
 */
const MOST = 800;

const styles = StyleSheet.create({
  buttons: { marginTop: 4, flexDirection: 'row', gap: 12 },
  button: { flex: 1 },
});
