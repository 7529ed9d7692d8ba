import { useRef } from 'react';
import { Pressable, StyleSheet, Text, TextInput, View } from 'react-native';

const PLACES = [0, 1, 2, 3, 4, 5];
type Props = { code: string; onChange: (text: string) => void };

/** Six boxes that show what one unseen field takes. */
export function CodeBoxes({ code, onChange }: Props) {
  const field = useRef<TextInput>(null);
  const active = Math.min(code.length, PLACES.length - 1);
  return (
    <Pressable onPress={() => field.current?.focus()} style={styles.row}>
      <TextInput
        ref={field}
        autoFocus
        aria-label="验证码"
        value={code}
        onChangeText={onChange}
        inputMode="numeric"
        autoComplete="one-time-code"
        maxLength={PLACES.length}
        style={styles.field}
      />
      {PLACES.map((place) => (
        <View key={place} style={[styles.box, place === active && styles.active]}>
          <Text style={styles.digit}>{code[place]}</Text>
          {place === active && !code[place] ? <View style={styles.cursor} /> : null}
        </View>
      ))}
    </Pressable>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', justifyContent: 'center', gap: 8 },
  field: { position: 'absolute', width: 1, height: 1, opacity: 0 },
  box: {
    width: 50,
    height: 56,
    flexShrink: 1,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 10,
    borderWidth: 1,
    borderColor: '#f3f4f6',
    backgroundColor: '#f3f4f6',
  },
  active: { borderColor: '#3b82f6', backgroundColor: '#ffffff' },
  digit: { fontSize: 24, fontWeight: '600', color: '#111827' },
  cursor: { position: 'absolute', width: 2, height: 24, backgroundColor: '#3b82f6' },
});
