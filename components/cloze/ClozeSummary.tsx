import { StyleSheet } from 'react-native';
import { Card, ThemedText } from '@/components/ui';
import { percent } from '@/lib/percent';
import { type ClozeRound, countRecords } from '@/lib/study/cloze';
import { STUDY_META } from '@/lib/study/kinds';

const PASSED = 60;

export function ClozeSummary({ round }: { round: ClozeRound }) {
  const { right, wrong } = countRecords(round);
  const score = percent(right, round.items.length);
  const [emoji, title] = score >= PASSED ? ['🎉', '填空完成'] : ['💪', '继续加油'];
  return (
    <Card style={styles.card}>
      <ThemedText style={styles.emoji}>{emoji}</ThemedText>
      <ThemedText type="title">{title}</ThemedText>
      <ThemedText style={[styles.score, { color: STUDY_META.cloze.color }]}>{score}%</ThemedText>
      <ThemedText type="hint" style={styles.counts}>
        答对 {right} 题，答错 {wrong} 题
      </ThemedText>
    </Card>
  );
}

const styles = StyleSheet.create({
  card: { alignItems: 'center', gap: 10, padding: 32 },
  emoji: { fontSize: 52, lineHeight: 66 },
  score: { fontSize: 44, lineHeight: 54, fontWeight: '800' },
  counts: { fontSize: 15 },
});
