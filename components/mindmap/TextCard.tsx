import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { Button, CenterCard, TextField } from '@/components/ui';

type Props = {
  title: string;
  placeholder: string;
  /** What the field begins with. */
  first?: string;
  yes: string;
  onSubmit: (text: string) => void;
  onClose: () => void;
};

/** Asks for the words of a node. */
export function TextCard({ title, placeholder, first = '', yes, onSubmit, onClose }: Props) {
  const [text, setText] = useState(first);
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
        onChangeText={setText}
      />
      <View style={styles.buttons}>
        <Button kind="soft" title="取消" onPress={onClose} style={styles.button} />
        <Button title={yes} onPress={() => onSubmit(text)} style={styles.button} />
      </View>
    </CenterCard>
  );
}

const MOST = 800;

const styles = StyleSheet.create({
  buttons: { marginTop: 4, flexDirection: 'row', gap: 12 },
  button: { flex: 1 },
});
