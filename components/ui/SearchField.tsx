import { useRef } from 'react';
import { StyleSheet, TextInput, View } from 'react-native';
import { usePalette } from '@/lib/theme/use-theme';
import { Icon } from './Icon';
import { IconButton } from './IconButton';

type Props = { placeholder: string; value: string; onChange: (value: string) => void; autoFocus?: boolean };

/** Finds something in a list while one types. The field reaches beneath its icons, so that a press on them is for it. */
export function SearchField({ placeholder, value, onChange, autoFocus }: Props) {
  const { softBackground, text, mutedIcon } = usePalette();
  const input = useRef<TextInput>(null);
  const clear = () => {
    onChange('');
    input.current?.focus();
  };
  return (
    <View>
      <TextInput
        ref={input}
        autoFocus={autoFocus}
        aria-label="搜索"
        placeholder={placeholder}
        placeholderTextColor={mutedIcon}
        value={value}
        onChangeText={onChange}
        returnKeyType="search"
        style={[styles.input, { backgroundColor: softBackground, color: text }]}
      />
      <View style={styles.glass}>
        <Icon name="search-outline" size={16} color={mutedIcon} />
      </View>
      {value ? (
        <View style={styles.clear}>
          <IconButton icon="close-circle" label="清空" size={18} color={mutedIcon} onPress={clear} />
        </View>
      ) : null}
    </View>
  );
}

const HEIGHT = 40;
const styles = StyleSheet.create({
  input: {
    height: HEIGHT,
    borderRadius: HEIGHT / 2,
    paddingLeft: 36,
    paddingRight: HEIGHT,
    paddingVertical: 0,
    fontSize: 15,
  },
  glass: { position: 'absolute', left: 14, height: HEIGHT, justifyContent: 'center', pointerEvents: 'none' },
  clear: { position: 'absolute', right: 0, height: HEIGHT, justifyContent: 'center' },
});
