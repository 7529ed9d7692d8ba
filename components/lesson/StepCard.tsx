import { useNavigation } from 'expo-router';
import { StyleSheet, View } from 'react-native';
import { Icon, Pill, Spinner, Tap, ThemedText } from '@/components/ui';
import { isDone, lessonStatus } from '@/lib/courses/statuses';
import { kindLabel, kindOf } from '@/lib/lesson/kinds';
import { isDoneByOpening, type Lesson, placeOf } from '@/lib/lesson/opening';
import { questionProgress, type Step } from '@/lib/lesson/steps';
import { openPath } from '@/lib/navigation';
import { alert } from '@/lib/platform/dialog';
import { usePalette } from '@/lib/theme/use-theme';
import { useBusy } from '@/lib/use-busy';

type Props = { step: Step; lesson: Lesson; onDone: (step: Step) => void };

/** One thing to learn, which opens where it is studied. */
export function StepCard({ step, lesson, onDone }: Props) {
  const { cardBackground, softBackground, accentText, mutedIcon } = usePalette();
  const navigation = useNavigation();
  const { busy, run: open } = useBusy(
    async () => {
      const place = await placeOf(step, lesson);
      if (!navigation.isFocused()) return;
      if (!place) return tellUnsupported(step);
      openPath(place.path, place.params);
      if (isDoneByOpening(step)) onDone(step);
    },
    { failed: '打开失败' },
  );
  const done = isDone(step);
  const status = done ? { color: '#16a34a', fill: '#f0fdf4' } : { color: accentText, fill: softBackground };
  const progress = questionProgress(step);
  const kind = step.item_type ? kindLabel(kindOf(step)) : '内容';
  const name = [step.title, lessonStatus(step), kind, progress].filter(Boolean).join('，');
  return (
    <Tap
      label={name}
      onPress={open}
      disabled={busy}
      style={[styles.card, { backgroundColor: cardBackground }]}
    >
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
          <Pill label={kind} color="#475569" fill="#f1f5f9" />
          {progress ? <ThemedText type="hint">{progress}</ThemedText> : null}
        </View>
        {step.description ? (
          <ThemedText type="hint" numberOfLines={1}>
            {step.description}
          </ThemedText>
        ) : null}
      </View>
      {busy ? <Spinner /> : <Icon name="chevron-forward" size={18} color={mutedIcon} />}
    </Tap>
  );
}

const tellUnsupported = ({ content_id, item_type }: Step) =>
  alert(
    '暂不支持',
    content_id ? `当前节点内容类型暂不支持打开：${item_type || 'unknown'}` : '该内容暂时没有关联学习内容 ID',
  );

const styles = StyleSheet.create({
  card: { flexDirection: 'row', alignItems: 'center', gap: 12, borderRadius: 14, padding: 14 },
  number: { width: 28, height: 28, borderRadius: 14, alignItems: 'center', justifyContent: 'center' },
  digits: { fontSize: 13, fontWeight: '700' },
  words: { flex: 1, gap: 6 },
  title: { fontSize: 15, lineHeight: 21, fontWeight: '600' },
  facts: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: 6 },
});
