/*
 * Draws the row that `StepCard` and `SlidesDeckInlineCard` share, with whatever the caller puts at
 * its end. The row isn't pressable itself: the cards wrap it in a `Tap` and use `stepName` as the
 * label, so status, kind and progress are spoken as well as shown. Both read these facts through
 * the same helpers, which keeps the spoken name and the visible row in agreement.
 */
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { Icon, Pill, ThemedText } from '@/components/ui';
import { isDone, lessonStatus } from '@/lib/courses/statuses';
import { kindLabel, normalizeItemTypeKey } from '@/lib/lesson/kinds';
import { getItemQuestionProgress, type Step } from '@/lib/lesson/steps';
import { usePalette } from '@/lib/theme/use-theme';

/**
 * A step without an `item_type` isn't looked up among the kinds but gets a general word.
 */
const kindName = (step: Step) => (step.item_type ? kindLabel(normalizeItemTypeKey(step)) : '内容');

/** What a step is called where it isn't seen. */
export const stepName = (step: Step) =>
  [step.title, lessonStatus(step), kindName(step), getItemQuestionProgress(step)].filter(Boolean).join('，');

/**
 * `end` is required, so a row that leads nowhere has to say so with null.
 */
type Props = { step: Step; hint?: string | null; end: ReactNode };

/** A step with its number, its kind, and how far it is done. */
export function StepRow({ step, hint, end }: Props) {
  const { softBackground, accentText } = usePalette();
  const done = isDone(step);
  // Done steps use fixed greens whatever the theme; the others follow the palette.
  const status = done ? { color: '#16a34a', fill: '#f0fdf4' } : { color: accentText, fill: softBackground };
  // May be empty, and then it is left out both here and in `stepName`, where `filter(Boolean)`
  // also prevents a stray comma.
  const progress = getItemQuestionProgress(step);
  return (
    <View style={styles.row}>
      <View style={[styles.number, { backgroundColor: done ? '#16a34a' : softBackground }]}>
        {done ? (
          <Icon name="checkmark" size={16} color="#ffffff" />
        ) : (
          <ThemedText style={[styles.digits, { color: accentText }]}>{step.number}</ThemedText>
        )}
      </View>
      <View style={styles.words}>
        <ThemedText numberOfLines={2} style={styles.title}>
          {step.title}
        </ThemedText>
        <View style={styles.facts}>
          <Pill label={lessonStatus(step)} {...status} />
          <Pill label={kindName(step)} color="#475569" fill="#f1f5f9" />
          {progress ? <ThemedText type="hint">{progress}</ThemedText> : null}
        </View>
        {hint ? (
          <ThemedText type="hint" numberOfLines={1}>
            {hint}
          </ThemedText>
        ) : null}
      </View>
      {end}
    </View>
  );
}

/**
 * The radius of 14 is half of 28, which makes the number a circle; changing the size means
 * changing both.
 */
const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', gap: 12, padding: 14 },
  number: { width: 28, height: 28, borderRadius: 14, alignItems: 'center', justifyContent: 'center' },
  digits: { fontSize: 13, fontWeight: '700' },
  words: { flex: 1, gap: 6 },
  title: { fontSize: 15, lineHeight: 21, fontWeight: '600' },
  facts: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: 6 },
});
