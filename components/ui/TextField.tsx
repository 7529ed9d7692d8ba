import { useContext, useEffect, useRef, useState } from 'react';
import { StyleSheet, TextInput, type TextInputProps, View } from 'react-native';
import { firstCharacters } from '@/lib/text';
import { usePalette } from '@/lib/theme/use-theme';
import { useIsSending } from './Fields';
import { StandsContext } from './overlays';
import { ThemedText } from './Themed';

type Props = TextInputProps & {
  label: string;
  /** Says under the label what may be written. */
  hint?: string;
  /** In whole characters. */
  most: number;
  /** Tells how many there are. */
  counted?: boolean;
  onChangeText: (text: string) => void;
  /** What surrounds the field says already what it is for. */
  bare?: boolean;
};

/** A line or more to type, under what it is for. */
export function TextField({
  label,
  hint,
  most,
  counted,
  bare,
  onChangeText,
  multiline,
  style,
  autoFocus = false,
  ...input
}: Props) {
  const { text, mutedIcon, border, pageBackground } = usePalette();
  const isSending = useIsSending();
  const stands = useContext(StandsContext);
  const [standsAtOnce] = useState(stands);
  const line = useRef<TextInput>(null);
  useEffect(() => {
    if (autoFocus && stands && !standsAtOnce) line.current?.focus();
  }, [autoFocus, stands, standsAtOnce]);
  const field = (
    <TextInput
      ref={line}
      autoFocus={autoFocus && standsAtOnce}
      aria-label={label}
      placeholderTextColor={mutedIcon}
      multiline={multiline}
      onChangeText={(typed) => onChangeText(firstCharacters(typed, most))}
      style={[
        styles.input,
        multiline && styles.lines,
        { color: text, borderColor: border, backgroundColor: pageBackground },
        style,
      ]}
      {...input}
      readOnly={input.readOnly || isSending}
    />
  );
  const count = counted ? (
    <ThemedText type="hint" style={styles.count}>
      {[...(input.value ?? '')].length}/{most}
    </ThemedText>
  ) : null;
  if (bare)
    return (
      <>
        {field}
        {count}
      </>
    );
  return (
    <View style={styles.field}>
      <ThemedText type="label">{label}</ThemedText>
      {hint ? <ThemedText type="hint">{hint}</ThemedText> : null}
      {field}
      {count}
    </View>
  );
}

const styles = StyleSheet.create({
  field: { gap: 8 },
  count: { marginTop: -2, textAlign: 'right' },
  input: { minHeight: 44, borderWidth: 1, borderRadius: 10, paddingHorizontal: 12, fontSize: 15 },
  lines: { minHeight: 84, paddingVertical: 10, lineHeight: 21, textAlignVertical: 'top' },
});
