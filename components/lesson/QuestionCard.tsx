/*
 * Shows a numbered question that unfolds to a hint and key points when its head is pressed. Each
 * card keeps its own open state, so opening one leaves its neighbours as they are. The help isn't
 * rendered at all while the card is closed, which also keeps it from screen readers until it is
 * asked for.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { Card, Icon, Tap, ThemedText } from '@/components/ui';
import type { QuestionStudyItem } from '@/lib/study/question-study';
import { usePalette } from '@/lib/theme/use-theme';

/**
 * `number` is printed as given, so the caller counts from one.
 */
type Props = { item: QuestionStudyItem; number: number };

/** A question to think about first; pressing it shows what helps. */
export function QuestionCard({ item, number }: Props) {
  const { mutedIcon, border, accentText } = usePalette();
  const [isOpen, setOpen] = useState(false);
  // `keyPoints` has to be a list, if only an empty one, as its length is read without a check;
  // `hint` may be missing.
  const { question, hint, keyPoints } = item;
  // The parts that may be absent are chosen with `? … : null`. Writing `keyPoints.length && …`
  // instead would hand a bare 0 to a `View`, and React Native can't render a number outside a
  // text.
  return (
    <Card>
      <Tap aria-expanded={isOpen} onPress={() => setOpen(!isOpen)} style={styles.head}>
        <ThemedText style={[styles.question, { color: accentText }]}>{number}.</ThemedText>
        <ThemedText style={[styles.question, styles.fill]}>{question}</ThemedText>
        <Icon name={isOpen ? 'chevron-up' : 'chevron-down'} size={18} color={mutedIcon} />
      </Tap>
      {isOpen ? (
        <View style={[styles.help, { borderColor: border }]}>
          {hint ? (
            <View style={styles.block}>
              <ThemedText style={[styles.label, styles.hint]}>提示</ThemedText>
              <ThemedText style={styles.text}>{hint}</ThemedText>
            </View>
          ) : null}
          {keyPoints.length ? (
            <View style={styles.block}>
              <ThemedText style={[styles.label, { color: accentText }]}>参考要点</ThemedText>
              {keyPoints.map((point, place) => (
                // biome-ignore lint/suspicious/noArrayIndexKey: they never change.
                <View key={place} style={styles.point}>
                  <ThemedText style={styles.text}>•</ThemedText>
                  <ThemedText style={[styles.text, styles.fill]}>{point}</ThemedText>
                </View>
              ))}
            </View>
          ) : null}
        </View>
      ) : null}
    </Card>
  );
}

const styles = StyleSheet.create({
  head: { flexDirection: 'row', gap: 8, padding: 16 },
  question: { fontSize: 16, lineHeight: 24, fontWeight: '600' },
  fill: { flex: 1 },
  help: { gap: 14, marginHorizontal: 16, paddingVertical: 14, borderTopWidth: StyleSheet.hairlineWidth },
  block: { gap: 6 },
  label: { fontSize: 13, fontWeight: '700' },
  hint: { color: '#16A34A' },
  text: { fontSize: 15, lineHeight: 24 },
  point: { flexDirection: 'row', gap: 8 },
});
