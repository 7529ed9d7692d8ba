/*
 * Loads the card of one word by its id and shows it, with two buttons that speak the word. The
 * header is drawn before the card has come and so works from `load.data`, while the body gets the
 * loaded card from `Loaded`. Both buttons share one `speak`, created at page level.
 */
import { ScrollView, StyleSheet } from 'react-native';
import { Button, Card, IconButton, Loaded, NOTHING_YET, Screen, ThemedText } from '@/components/ui';
import { type WordbookCard, wordbookApi } from '@/lib/api/wordbooks';
import { isAwaited, useLoad } from '@/lib/load';
import { usePalette } from '@/lib/theme/use-theme';
import { useSpoken } from '@/lib/use-spoken';

/** One word: how it sounds, what it means, and a sentence with it. */
export function WordPage({ id, bookTitle }: { id: number; bookTitle: string }) {
  const load = useLoad(wordbookApi.wordbookWordDetail, { card_id: id });
  // Undefined until the card is there, so the header's uses of it allow for that, and its speaker
  // button stays disabled while there is no word to read.
  const card = load.data?.card;
  const { accentText } = usePalette();
  // Read only when asked for.
  const speak = useSpoken(card?.front ?? '', undefined, { language: 'en-US', rate: 0.88 });
  // The subtitle takes the title handed in by the caller first. Without one it shows a placeholder
  // during the load, then the title from the card; an empty result becomes `undefined`.
  return (
    <Screen
      title="单词详情"
      subtitle={bookTitle || (isAwaited(load) ? NOTHING_YET : card?.content_title) || undefined}
      right={
        <IconButton
          icon="volume-high-outline"
          label="朗读"
          color={accentText}
          disabled={!card?.front}
          onPress={speak}
        />
      }
    >
      <Loaded whole load={load}>
        {({ card }) => <Word card={card} speak={speak} />}
      </Loaded>
    </Screen>
  );
}

/**
 * The hint, the unit and the example sentence may be missing or blank, and each is then left out
 * with its heading or frame.
 */
function Word({ card, speak }: { card: WordbookCard; speak: () => void }) {
  // `studied_once` is compared with `false` itself, so a card that lacks the field doesn't claim
  // that the word was never studied.
  const { front, back, hint, explanation, group_title, studied_once } = card;
  return (
    <ScrollView contentContainerStyle={styles.page}>
      <Card style={styles.head}>
        <ThemedText style={styles.word}>{front}</ThemedText>
        {hint?.trim() ? <ThemedText type="hint">{hint.trim()}</ThemedText> : null}
        <ThemedText style={styles.meaning}>{back}</ThemedText>
      </Card>
      {group_title?.trim() ? <ThemedText type="hint">单元：{group_title}</ThemedText> : null}
      {studied_once === false ? (
        <ThemedText style={styles.notYet}>尚未在本词书中留下复习记录</ThemedText>
      ) : null}
      {explanation?.trim() ? (
        <Card style={styles.example}>
          <ThemedText type="heading">例句</ThemedText>
          <ThemedText style={styles.sentence}>{explanation.trim()}</ThemedText>
        </Card>
      ) : null}
      <Button icon="volume-high" title="朗读单词" onPress={speak} />
    </ScrollView>
  );
}

const styles = StyleSheet.create({
  page: { gap: 14, padding: 16 },
  head: { alignItems: 'center', gap: 8, padding: 24 },
  word: { fontSize: 34, fontWeight: '800', textAlign: 'center' },
  meaning: { fontSize: 18, lineHeight: 27, textAlign: 'center' },
  notYet: { color: '#e11d48', fontSize: 13 },
  example: { gap: 8, padding: 16 },
  sentence: { fontSize: 16, lineHeight: 25 },
});
