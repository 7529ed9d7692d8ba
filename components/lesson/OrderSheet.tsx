/*
 * Lets the steps of a lesson be moved one place at a time in a bottom sheet, and sends the new
 * order when it is saved. Moves are kept in local state and laid over the steps from the props, so
 * nothing reaches the server before the save button is pressed. A successful save reloads the
 * lesson before the sheet closes, so the new order is there behind it. Steps without an `itemId`
 * are listed last and can't be moved.
 */
import { useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { BottomSheet, Button, IconButton, ThemedText } from '@/components/ui';
import { reorderNodeItems } from '@/lib/api/courses';
import { kindLabel, normalizeItemTypeKey } from '@/lib/lesson/kinds';
import { inOrderOf, moveItem, type Step } from '@/lib/lesson/steps';
import { usePalette } from '@/lib/theme/use-theme';
import { useBusy } from '@/lib/use-busy';

type Props = { lessonId: number; steps: Step[]; onChanged: () => Promise<unknown>; onClose: () => void };

/** Moves the steps of a lesson up and down. */
export const OrderSheet = ({ visible, ...form }: Props & { visible: boolean }) => (
  <BottomSheet visible={visible} title="调整学习顺序" onClose={form.onClose}>
    <OrderForm {...form} />
  </BottomSheet>
);

function OrderForm({ lessonId, steps, onChanged, onClose }: Props) {
  // Empty until the first move; from then on it holds the whole list as last arranged, not single
  // moves.
  const [moved, setMoved] = useState<Step[]>([]);
  // Worked out on each render from the moves and the current steps, so a reload of the lesson
  // reaches the open form.
  const items = inOrderOf(moved, steps);
  const { busy, run: save } = useBusy(
    async () => {
      // Drops steps without an id: ids 7, undefined and 9 become [7, 9].
      const ordered_item_ids = items.flatMap(({ itemId }) => itemId ?? []);
      // The request is kept in a variable because its failure is used twice: a side branch reloads
      // the lesson, and the `await` below still throws, so `useBusy` shows its message and the
      // sheet stays open.
      const saving = reorderNodeItems.orThrow({ node_id: lessonId, ordered_item_ids });
      // It is refused where an item has come or gone meanwhile.
      saving.catch(onChanged);
      await saving;
      await onChanged();
      onClose();
    },
    { failed: '保存失败', otherwise: '请检查网络后重试' },
  );
  // Other lessons that lie in this one have their place after its own items.
  const others = steps.filter(({ itemId }) => !itemId);
  // A missing callback disables its arrow. With three items and one other, place 0 can't go up,
  // place 2 can't go down, and place 3 can do neither, since both tests compare with
  // `items.length` and not with the length of the joined list. The others carry on the numbering,
  // so that one is shown as 4. While a save runs, no row can move.
  return (
    <>
      <ScrollView contentContainerStyle={styles.list}>
        {[...items, ...others].map((step, place) => (
          <OrderRow
            key={step.key}
            step={step}
            number={place + 1}
            onUp={
              !busy && place > 0 && place < items.length
                ? () => setMoved(moveItem(items, place, -1))
                : undefined
            }
            onDown={!busy && place < items.length - 1 ? () => setMoved(moveItem(items, place, 1)) : undefined}
          />
        ))}
      </ScrollView>
      <Button title="保存顺序" busy={busy} onPress={save} style={styles.save} />
    </>
  );
}

type RowProps = { step: Step; number: number; onUp?: () => void; onDown?: () => void };

/**
 * Shows arrows just for steps with an `itemId`. A movable step at the edge of the list keeps both
 * arrows, one of them disabled, so the rows stay aligned.
 */
function OrderRow({ step, number, onUp, onDown }: RowProps) {
  const { border } = usePalette();
  const { title, item_type } = step;
  // The step's title goes into the spoken label, as the same two arrows recur on row after row.
  const arrow = (icon: 'arrow-up' | 'arrow-down', label: string, onPress?: () => void) => (
    <IconButton
      icon={icon}
      label={`${label}「${title}」`}
      size={20}
      disabled={!onPress}
      onPress={() => onPress?.()}
    />
  );
  return (
    <View style={[styles.row, { borderColor: border }]}>
      <ThemedText type="hint" style={styles.number}>
        {number}
      </ThemedText>
      <View style={styles.words}>
        <ThemedText numberOfLines={1} style={styles.title}>
          {title}
        </ThemedText>
        <ThemedText type="hint">{item_type ? kindLabel(normalizeItemTypeKey(step)) : '内容'}</ThemedText>
      </View>
      {step.itemId ? arrow('arrow-up', '上移', onUp) : null}
      {step.itemId ? arrow('arrow-down', '下移', onDown) : null}
    </View>
  );
}

const styles = StyleSheet.create({
  list: { paddingHorizontal: 20 },
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 8,
    minHeight: 60,
    borderBottomWidth: StyleSheet.hairlineWidth,
  },
  number: { width: 24, textAlign: 'center' },
  words: { flex: 1, gap: 2 },
  title: { fontSize: 15 },
  save: { marginHorizontal: 20, marginTop: 12 },
});
