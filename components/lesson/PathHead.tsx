/*
 * Shows the length of the path, the progress along it and the chips for its kinds, and opens the
 * sheet that reorders it. The chosen kind belongs to the parent, which filters the list with it;
 * only the open state of the sheet is kept here. `steps` has to be the whole lesson and not the
 * filtered list, because both the count and the order to be saved are taken from it.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { Button, ChipRow, Pill, ThemedText } from '@/components/ui';
import type { CourseNode } from '@/lib/api/courses';
import { isDone } from '@/lib/courses/statuses';
import type { kindChoices } from '@/lib/lesson/kinds';
import type { Step } from '@/lib/lesson/steps';
import { usePalette } from '@/lib/theme/use-theme';
import { OrderSheet } from './OrderSheet';

type Props = {
  node: CourseNode;
  steps: Step[];
  kinds: ReturnType<typeof kindChoices>;
  kind: string;
  onKind: (kind: string) => void;
  onChanged: () => Promise<unknown>;
};

/** Heads the steps of a lesson: how many are done, which kinds to show, and their order. */
export function PathHead({ node, steps, kinds, kind, onKind, onChanged }: Props) {
  const { accentText, softBackground } = usePalette();
  const [isSorting, sort] = useState(false);
  // At zero the progress is left out, so an untouched lesson with five steps shows its count and
  // no 0/5.
  const done = steps.filter(isDone).length;
  // Counts just the steps that can be moved: one item beside three other lessons gives 1, and no
  // button.
  const canSort = steps.filter(({ itemId }) => itemId).length > 1;
  return (
    <View style={styles.section}>
      <View style={styles.row}>
        <ThemedText type="heading">学习路径</ThemedText>
        {steps.length ? <Pill label={`${steps.length} 步`} color={accentText} fill={softBackground} /> : null}
        {done ? (
          <ThemedText type="hint">
            {done}/{steps.length} 已完成
          </ThemedText>
        ) : null}
        {canSort ? (
          <Button
            small
            kind="soft"
            icon="swap-vertical"
            title="调整顺序"
            onPress={() => sort(true)}
            style={styles.sort}
          />
        ) : null}
      </View>
      {steps.length ? <ChipRow options={kinds} value={kind} onChange={onKind} inset={16} /> : null}
      <OrderSheet
        visible={isSorting}
        lessonId={node.id}
        steps={steps}
        onChanged={onChanged}
        onClose={() => sort(false)}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  section: { gap: 12, marginTop: 4 },
  row: { minHeight: 34, flexDirection: 'row', alignItems: 'center', gap: 8 },
  sort: { marginLeft: 'auto' },
});
