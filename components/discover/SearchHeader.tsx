/*
 * Frames a search screen: a back button and a field that takes focus at once, with the caller's
 * content below. The text belongs to the caller, who gets each change through onChange and must
 * hand the new value back.
 */
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import {
  Column,
  IconButton,
  SearchField,
  SmartKeyboardAvoidingView,
  useLowerEdge,
  useSafeAreaInsets,
} from '@/components/ui';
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
  // The insets are split: the upper one widens the header's padding, so that the card colour
  // reaches the top edge, and the lower one pads the content. Children therefore needn't add the
  // lower one again.
  const { top } = useSafeAreaInsets();
  const bottom = useLowerEdge();
  const { pageBackground, cardBackground, border } = usePalette();
  return (
    <SmartKeyboardAvoidingView style={[styles.page, { backgroundColor: pageBackground }]}>
      <View
        style={[styles.head, { paddingTop: top + 8, backgroundColor: cardBackground, borderColor: border }]}
      >
        <Column style={styles.row}>
          <IconButton icon="chevron-back" label="返回" size={24} onPress={goBack} />
          <View style={styles.field}>
            <SearchField autoFocus placeholder={placeholder} value={value} onChange={onChange} />
          </View>
        </Column>
      </View>
      <Column style={[styles.page, { paddingBottom: bottom }]}>{children}</Column>
    </SmartKeyboardAvoidingView>
  );
}

const styles = StyleSheet.create({
  page: { flex: 1 },
  head: { paddingBottom: 8, borderBottomWidth: StyleSheet.hairlineWidth },
  row: { flexDirection: 'row', alignItems: 'center', paddingRight: 16 },
  field: { flex: 1 },
});
