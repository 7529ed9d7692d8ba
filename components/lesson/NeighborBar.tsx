/*
 * Draws two equal halves side by side, one for the step before and one for the step after, from
 * the fields of a `Neighbors` value. Both halves share one `busy` flag and one `onPress`, so a
 * press on either shows both as busy. Each half hands its own step to `onPress`, and the caller
 * decides how to open it.
 */
import { StyleSheet, View } from 'react-native';
import { Icon, Tap, ThemedText } from '@/components/ui';
import type { Step } from '@/lib/lesson/steps';
import type { Neighbors } from '@/lib/lesson/use-neighbors';
import { usePalette } from '@/lib/theme/use-theme';

/** Leads on to what stands before and after a content in its lesson. */
export const NeighborBar = ({ previous, next, busy, onPress }: Neighbors) => (
  <View style={styles.bar}>
    <Neighbor label="上一节" icon="chevron-back" step={previous} busy={busy} onPress={onPress} />
    <Neighbor label="下一节" icon="chevron-forward" step={next} busy={busy} onPress={onPress} />
  </View>
);

type NeighborProps = {
  label: string;
  icon: 'chevron-back' | 'chevron-forward';
  /**
   * Undefined at either end of the lesson: the half keeps its place and its label, but is disabled
   * and shows no title.
   */
  step: Step | undefined;
  busy: boolean;
  onPress: (step: Step) => void;
};

function Neighbor({ label, icon, step, busy, onPress }: NeighborProps) {
  const { mutedIcon } = usePalette();
  // The icon alone decides the side. The forward half reverses its row and aligns its text right,
  // so its chevron sits at the outer edge.
  const isNext = icon === 'chevron-forward';
  return (
    <Tap
      label={[label, step?.title].filter(Boolean).join('，')}
      disabled={!step}
      busy={busy}
      onPress={() => step && onPress(step)}
      style={[styles.neighbor, isNext && styles.next]}
    >
      <Icon name={icon} size={18} color={mutedIcon} />
      <View style={styles.words}>
        <ThemedText style={[styles.label, isNext && styles.right]}>{label}</ThemedText>
        {step ? (
          <ThemedText type="hint" numberOfLines={1} style={isNext && styles.right}>
            {step.title}
          </ThemedText>
        ) : null}
      </View>
    </Tap>
  );
}

const styles = StyleSheet.create({
  bar: { flexDirection: 'row', gap: 12 },
  neighbor: { flex: 1, minHeight: 44, flexDirection: 'row', alignItems: 'center', gap: 6 },
  next: { flexDirection: 'row-reverse' },
  words: { flex: 1 },
  label: { fontSize: 14, fontWeight: '600' },
  right: { textAlign: 'right' },
});
