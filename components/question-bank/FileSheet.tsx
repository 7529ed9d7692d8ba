import { type ReactNode, useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { BottomSheet, Button, ListRow, ThemedText } from '@/components/ui';
import { useBusy } from '@/lib/use-busy';

type Props<Key> = {
  visible: boolean;
  onClose: () => void;
  title: string;
  description?: string;
  /** What is chosen besides, under the description. */
  extraHeader?: ReactNode;
  rows: readonly { key: Key; title: string; subtitle: string }[];
  onPick: (key: Key) => Promise<unknown>;
};

/** Ways to bring a file in or out, one at a time. Closed meanwhile, the work goes on. */
export function FileSheet<Key extends string>({ rows, onPick, ...sheet }: Props<Key>) {
  const { visible, onClose, title, description, extraHeader } = sheet;
  const [picked, setPicked] = useState<Key | null>(null);
  const { busy, run: pick } = useBusy(
    (key: Key) => {
      setPicked(key);
      return onPick(key);
    },
    { failed: '操作失败', otherwise: '请稍后再试' },
  );
  return (
    <BottomSheet
      visible={visible}
      title={title}
      onClose={onClose}
      foot={<Button kind="soft" title="取消" disabled={busy} onPress={onClose} />}
    >
      <ScrollView>
        {description ? (
          <ThemedText type="hint" style={styles.description}>
            {description}
          </ThemedText>
        ) : null}
        {extraHeader}
        <View style={styles.rows}>
          {rows.map(({ key, ...row }, place) => (
            <ListRow
              key={key}
              {...row}
              divided={place > 0}
              busy={busy && key === picked}
              disabled={busy}
              onPress={() => pick(key)}
            />
          ))}
        </View>
      </ScrollView>
    </BottomSheet>
  );
}

const styles = StyleSheet.create({
  description: { paddingHorizontal: 20 },
  rows: { paddingHorizontal: 4, paddingTop: 8 },
});
