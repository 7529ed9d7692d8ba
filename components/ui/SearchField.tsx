import { StyleSheet, TextInput, View } from 'react-native';
import { usePalette } from '@/lib/theme/use-theme';
import { Icon } from './Icon';
import { IconButton } from './IconButton';

type Props = { placeholder: string; value: string; onChange: (value: string) => void; autoFocus?: boolean };

/** Finds something in a list while one types. */
export function SearchField({ placeholder, value, onChange, autoFocus }: Props) {
  const { softBackground, text, mutedIcon } = usePalette();
  return (
    <View style={[styles.field, { backgroundColor: softBackground }]}>
      <Icon name="search-outline" size={16} color={mutedIcon} />
      <TextInput
        autoFocus={autoFocus}
        aria-label="搜索"
        placeholder={placeholder}
        placeholderTextColor={mutedIcon}
        value={value}
        onChangeText={onChange}
        returnKeyType="search"
        style={[styles.input, { color: text }]}
      />
      {value ? (
        <IconButton
          icon="close-circle"
          label="清空"
          size={18}
          color={mutedIcon}
          onPress={() => onChange('')}
        />
      ) : null}
    </View>
  );
}

const styles = StyleSheet.create({
  field: {
    height: 40,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 6,
    borderRadius: 20,
    paddingLeft: 14,
  },
  // The field around it shows where one types.
  input: { flex: 1, minWidth: 0, height: 40, fontSize: 15, paddingVertical: 0, outlineWidth: 0 },
});
