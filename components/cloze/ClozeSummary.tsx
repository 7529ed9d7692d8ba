import { StyleSheet } from 'react-native';
import { Card, ThemedText } from '@/components/ui';
import { percent } from '@/lib/percent';
import { type ClozeRound, countRecords, sentenceOf } from '@/lib/study/cloze';
import { STUDY_META } from '@/lib/study/kinds';
import { Note } from './Note';

const PASSED = 60;

/** How a round went, with the right words for each sentence that was answered wrongly. */
export function ClozeSummary({ round }: { round: ClozeRound }) {
  const { right, wrong } = countRecords(round);
  const score = percent(right, round.items.length);
  const [emoji, title] = score >= PASSED ? ['🎉', '填空完成'] : ['💪', '继续加油'];
  const isWrong = (place: number) => round.records[place]?.is_correct === false;
  return (
    <>
      <Card style={styles.card}>
        <ThemedText style={styles.emoji}>{emoji}</ThemedText>
        <ThemedText type="title">{title}</ThemedText>
        <ThemedText style={[styles.score, { color: STUDY_META.cloze.color }]}>{score}%</ThemedText>
        <ThemedText type="hint" style={styles.counts}>
          答对 {right} 题，答错 {wrong} 题
        </ThemedText>
      </Card>
      {round.items.map((item, place) =>
        isWrong(place) ? (
          <Note
            key={item.id}
            kind="wrong"
            title={sentenceOf(item)}
            lines={[`正确答案：${item.answers.join('，')}`]}
          />
        ) : null,
      )}
    </>
  );
}

const styles = StyleSheet.create({
  card: { alignItems: 'center', gap: 10, padding: 32 },
  emoji: { fontSize: 52, lineHeight: 66 },
  score: { fontSize: 44, lineHeight: 54, fontWeight: '800' },
  counts: { fontSize: 15 },
});
