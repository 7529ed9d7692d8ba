/*
 * Shows the current place between two arrows, and swaps it for a small number field when it is
 * tapped. The page itself belongs to the caller: arrows and field only call onGo, and the bar
 * shows the new page once it comes back as a prop. Held here are just whether the field is open
 * and what has been typed into it.
 */
import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { Button, IconButton, Tap, TextField } from '@/components/ui';
import { intOf } from '@/lib/route-params';
import { usePalette } from '@/lib/theme/use-theme';

type Props = { page: number; count: number; onGo: (page: number) => void };

/** Turns pages one by one, or jumps to the one that is typed. */
export function PageBar({ page, count, onGo }: Props) {
  const { text, tint } = usePalette();
  const [isTyping, setTyping] = useState(false);
  // An arrow is disabled when its target lies outside 1 to count. On page 1 the back arrow aims at
  // 0, and on page 12 of 12 the forward arrow aims at 13.
  const arrow = (label: string, icon: 'chevron-back' | 'chevron-forward', to: number) => (
    <IconButton
      icon={icon}
      label={label}
      size={20}
      color={tint}
      disabled={to < 1 || to > count}
      onPress={() => onGo(to)}
    />
  );
  return (
    <View style={styles.row}>
      {arrow('上一页', 'chevron-back', page - 1)}
      {isTyping ? (
        <PageJump count={count} onGo={onGo} onClose={() => setTyping(false)} />
      ) : (
        <Tap
          label={`第 ${page} 页，共 ${count} 页，跳转`}
          onPress={() => setTyping(true)}
          style={styles.pill}
        >
          <Text style={[styles.place, { color: text }]}>
            {page} / {count}
          </Text>
        </Tap>
      )}
      {arrow('下一页', 'chevron-forward', page + 1)}
    </View>
  );
}

type JumpProps = Pick<Props, 'count' | 'onGo'> & { onClose: () => void };

function PageJump({ count, onGo, onClose }: JumpProps) {
  const { mutedIcon } = usePalette();
  // Empty at each opening, since PageJump is mounted anew whenever the bar switches to typing.
  const [typed, setTyped] = useState('');
  // The field closes whatever was typed, but onGo is called only for a page in range. With 12
  // pages, 5 goes there, while 0 and 13 just bring back the old place.
  function submit() {
    const page = intOf(typed);
    if (page && page >= 1 && page <= count) onGo(page);
    onClose();
  }
  return (
    <>
      <TextField
        bare
        label="页码"
        most={6}
        value={typed}
        onChangeText={setTyped}
        onSubmitEditing={submit}
        placeholder={`1-${count}`}
        keyboardType="number-pad"
        returnKeyType="go"
        autoFocus
        selectTextOnFocus
        style={styles.input}
      />
      <Button small title="跳转" onPress={submit} />
      <IconButton icon="close" label="取消跳转" size={18} color={mutedIcon} onPress={onClose} />
    </>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', justifyContent: 'center', gap: 12 },
  pill: {
    borderRadius: 999,
    paddingHorizontal: 16,
    paddingVertical: 8,
    backgroundColor: 'rgba(128, 128, 128, 0.12)',
  },
  place: { fontSize: 14, fontWeight: '600' },
  input: { width: 64, minHeight: 36, paddingHorizontal: 8, fontSize: 14, textAlign: 'center' },
});
