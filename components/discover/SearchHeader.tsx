import type { ReactNode } from 'react';
import { StyleSheet, TextInput, View } from 'react-native';
import { Column, Icon, IconButton, SmartKeyboardAvoidingView, useSafeAreaInsets } from '@/components/ui';
import { goBack } from '@/lib/navigation';
import { usePalette } from '@/lib/theme/use-theme';

type Props = {
  placeholder: string;
  value: string;
  onChange: (value: string) => void;
  children: ReactNode;
};

/** A screen whose header is the field to search in. */
export function SearchHeader({ placeholder, value, onChange, children }: Props) {
  const { top, bottom } = useSafeAreaInsets();
  const { pageBackground, cardBackground, softBackground, border, text, mutedIcon } = usePalette();
  return (
    <SmartKeyboardAvoidingView style={[styles.page, { backgroundColor: pageBackground }]}>
      <View
        style={[styles.head, { paddingTop: top + 8, backgroundColor: cardBackground, borderColor: border }]}
      >
        <IconButton icon="chevron-back" label="返回" size={24} onPress={goBack} />
        <View style={[styles.field, { backgroundColor: softBackground }]}>
          <Icon name="search-outline" size={16} color={mutedIcon} />
          <TextInput
            autoFocus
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
      </View>
      <Column style={[styles.page, { paddingBottom: bottom }]}>{children}</Column>
    </SmartKeyboardAvoidingView>
  );
}

const styles = StyleSheet.create({
  page: { flex: 1 },
  head: {
    flexDirection: 'row',
    alignItems: 'center',
    paddingRight: 16,
    paddingBottom: 8,
    borderBottomWidth: StyleSheet.hairlineWidth,
  },
  field: {
    flex: 1,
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
