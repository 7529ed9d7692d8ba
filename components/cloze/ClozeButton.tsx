import { StyleSheet, Text } from 'react-native';
import { Tap } from '@/components/ui';
import type { ClozeRound } from '@/lib/study/cloze';
import { STUDY_META } from '@/lib/study/kinds';
import type { ClozeStudy } from '@/lib/study/use-cloze-study';
import { useColorScheme } from '@/lib/theme/use-theme';
import { DOUBLE_PRESS, useStayed } from '@/lib/use-stayed';

/** While nothing has been typed yet. It can be pressed all the same, and says what is missing. */
const UNREADY = {
  light: { color: '#475569', backgroundColor: '#cbd5e1' },
  dark: { color: '#cbd5e1', backgroundColor: '#334155' },
};
const READY = { color: '#ffffff', backgroundColor: STUDY_META.cloze.color };

/** The one way on from whatever the page shows. */
export function ClozeButton({ study, round }: { study: ClozeStudy; round: ClozeRound }) {
  const { items, place, records, typed, isFinished } = round;
  const unready = UNREADY[useColorScheme()];
  const isAnswered = records.length > place;
  const [title, act] = isFinished
    ? ['重新练习', study.restart]
    : !isAnswered
      ? ['确认答案', study.confirm]
      : [place === items.length - 1 ? '查看结果' : '下一题', study.next];
  const hasSettled = useStayed(DOUBLE_PRESS, `${place} ${title}`);
  const { color, backgroundColor } = isAnswered || typed.trim() ? READY : unready;
  return (
    <Tap onPress={act} style={[styles.button, { backgroundColor }, !hasSettled && styles.deaf]}>
      <Text style={[styles.title, { color }]}>{title}</Text>
    </Tap>
  );
}

const styles = StyleSheet.create({
  button: { minHeight: 52, borderRadius: 14, alignItems: 'center', justifyContent: 'center' },
  // Not disabled, which would take the keyboard's focus away.
  deaf: { pointerEvents: 'none' },
  title: { fontSize: 16, fontWeight: '700' },
});
