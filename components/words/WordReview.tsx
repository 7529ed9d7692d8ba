import { useState } from 'react';
import { StyleSheet } from 'react-native';
import { Button, Settled, Tap, ThemedText } from '@/components/ui';
import type { WordbookCard } from '@/lib/api/wordbooks';
import { usePalette } from '@/lib/theme/use-theme';
import { LONGEST_LARGE } from '@/lib/words/book';
import type { WordPlace } from '@/lib/words/place';
import type { WordSet } from '@/lib/words/use-word-set';
import { WordSetPage } from './WordSetPage';

/** Words on cards: each is read, turned over, and judged by the learner. */
export const WordReview = ({ place }: { place: WordPlace }) => (
  <WordSetPage kind="recite" place={place} title={place.title || '背单词'} empty="暂无可用卡片">
    {(card, set) => <Word key={card.id} card={card} set={set} />}
  </WordSetPage>
);

function Word({ card, set }: { card: WordbookCard; set: WordSet }) {
  const { front, back, hint, explanation } = card;
  const { cardBackground, border } = usePalette();
  const [isTurned, setTurned] = useState(false);
  const { isFinishing: busy, answer } = set;
  return (
    <>
      <Tap
        dim={0.9}
        onPress={() => setTurned(!isTurned)}
        style={[styles.card, { backgroundColor: cardBackground, borderColor: border }]}
      >
        {isTurned ? (
          <>
            <ThemedText style={styles.meaning}>{back}</ThemedText>
            {explanation ? <ThemedText style={styles.example}>{explanation}</ThemedText> : null}
          </>
        ) : (
          <>
            <ThemedText style={[styles.word, front.length > LONGEST_LARGE && styles.longWord]}>
              {front}
            </ThemedText>
            {hint ? <ThemedText type="hint">{hint}</ThemedText> : null}
            <ThemedText type="hint" style={styles.tip}>
              点击查看释义
            </ThemedText>
          </>
        )}
      </Tap>
      <Settled style={styles.row}>
        <Button
          kind="danger"
          small
          title="不熟"
          busy={busy}
          onPress={() => answer('unknown')}
          style={styles.choice}
        />
        <Button
          kind="soft"
          small
          title="跳过"
          busy={busy}
          onPress={() => answer('skip')}
          style={styles.choice}
        />
        <Button small title="认识" busy={busy} onPress={() => answer('known')} style={styles.choice} />
      </Settled>
    </>
  );
}

const styles = StyleSheet.create({
  card: {
    flexGrow: 1,
    minHeight: 260,
    alignItems: 'center',
    justifyContent: 'center',
    gap: 12,
    borderWidth: 1,
    borderRadius: 18,
    padding: 24,
  },
  word: { fontSize: 34, fontWeight: '800', textAlign: 'center' },
  longWord: { fontSize: 24 },
  meaning: { fontSize: 22, lineHeight: 32, fontWeight: '700', textAlign: 'center' },
  example: { fontSize: 16, lineHeight: 24, textAlign: 'center' },
  tip: { marginTop: 12 },
  row: { flexDirection: 'row', gap: 10 },
  choice: { flex: 1, minHeight: 46, borderRadius: 12 },
});
