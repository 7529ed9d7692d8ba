/*
 * Asks the learner to spell one word at a time. `WordSetPage` supplies the card and the set, and
 * the answer goes back through `set.answer` as 'known', 'unknown' or 'skip'. A right spelling is
 * reported at once; a wrong one first uncovers the solution and reports nothing until the learner
 * moves on.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { Button, Card, Tap, TextField, ThemedText } from '@/components/ui';
import type { WordbookCard } from '@/lib/api/wordbooks';
import { isRightAnswer } from '@/lib/study/answers';
import { DOUBLE_PRESS, useStayed } from '@/lib/use-stayed';
import type { WordPlace } from '@/lib/words/place';
import type { WordSet } from '@/lib/words/use-word-set';
import { WordSetPage } from './WordSetPage';

/** Words that are heard, and written down. */
export const WordDictation = ({ place }: { place: WordPlace }) => (
  <WordSetPage
    kind="dictate"
    place={place}
    title={place.title || '听写'}
    empty="暂无听写题"
    hint=" · 听发音拼写单词"
  >
    {(card, set) => <Heard key={card.id} card={card} set={set} />}
  </WordSetPage>
);

/**
 * Needs a `key` for each card, as its caller gives it: the typed text and the uncovered solution
 * are local state and would otherwise carry over to the next word.
 */
function Heard({ card: { front, back }, set }: { card: WordbookCard; set: WordSet }) {
  const [typed, type] = useState('');
  // Nothing sets it back, so the solution stays in view while the learner types again.
  const [isShown, show] = useState(false);
  const { isFinishing: busy, answer } = set;
  // The second of two quick presses was meant for the word before.
  const isNew = !useStayed(DOUBLE_PRESS);
  // Serves both the keyboard's submit key and the button, so the guard against a quick second
  // press stands here and covers both.
  const check = () => {
    if (isNew) return;
    if (isRightAnswer(typed, [front])) answer('known');
    else show(true);
  };
  // The skip link is a bare `Tap` without a `busy` state, so its handler checks for itself that no
  // answer is being finished.
  return (
    <>
      <Card style={styles.card}>
        <TextField
          autoFocus
          label="你的拼写"
          placeholder="输入听到的单词"
          autoCapitalize="none"
          autoCorrect={false}
          spellCheck={false}
          submitBehavior="submit"
          most={100}
          value={typed}
          onChangeText={type}
          onSubmitEditing={check}
        />
        <Button title="提交" busy={busy} onPress={check} />
        {isShown ? (
          <View role="alert" style={styles.answer}>
            <ThemedText type="hint">正确答案</ThemedText>
            <ThemedText type="link" style={styles.word}>
              {front}
            </ThemedText>
            <ThemedText>{back}</ThemedText>
            <Button kind="soft" title="下一题" busy={busy} onPress={() => answer('unknown')} />
          </View>
        ) : null}
      </Card>
      <Tap onPress={() => busy || isNew || answer('skip')} style={styles.skip}>
        <ThemedText type="hint">跳过本题</ThemedText>
      </Tap>
    </>
  );
}

const styles = StyleSheet.create({
  card: { gap: 14, padding: 16 },
  answer: { gap: 8, paddingTop: 4 },
  word: { fontSize: 26, fontWeight: '800' },
  skip: { alignSelf: 'center', padding: 8 },
});
