/*
 * Leads the learner through the cards and collects a rating and a time for each. The length of
 * `rated` is also the position in the deck, so there is no separate index to keep in step. Every
 * rating is passed to `onRated`, and the last one to `onFinished` as well. Leaving goes to
 * `onLeft`, either from the back button or from the unmounting, and `isOver` makes sure that a
 * round already ended isn't reported as left.
 */
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { Button, IconButton, Pill, Screen, Settled, Tap, ThemedText } from '@/components/ui';
import type { ReviewCard } from '@/lib/recite/deck';
import type { Rated, Rating } from '@/lib/recite/round';
import { beginClock, studyTime, timeTaken } from '@/lib/study/clock';
import { usePalette } from '@/lib/theme/use-theme';
import { LONGEST_LARGE } from '@/lib/words/book';

type Props = {
  /**
   * The order must hold during a round, because cards are found by how many have been rated.
   */
  cards: ReviewCard[];
  /** Before a reload. */
  before: Rated[];
  /**
   * Gets the whole list after each rating, the last one included, and not just the new entry.
   */
  onRated: (rated: Rated[]) => void;
  /**
   * Called once the last card is rated, after `onRated` has had the same list.
   */
  onFinished: (rated: Rated[]) => void;
  /** With what was answered until then. */
  onLeft: (rated: Rated[]) => void;
};

/** Cards one at a time: turned over, then judged by the learner. */
export function ReciteRound({ cards, before, onRated, onFinished, onLeft }: Props) {
  // `before` counts on mounting only. With three answers in it the round opens on `cards[3]`, the
  // fourth card.
  const [rated, setRated] = useState(before);
  const [isTurned, turn] = useState(false);
  const { softBackground, primary } = usePalette();
  // Undefined when there is no card at this position, which is why both `rate` and the markup
  // check it.
  const card = cards[rated.length];
  // A ref, since starting a clock needs no new render. This first value only fills the place until
  // the effect below has run.
  const clock = useRef(beginClock(0));
  // biome-ignore lint/correctness/useExhaustiveDependencies: each card has a time of its own.
  useEffect(() => {
    // Starts afresh whenever the position changes. Turning a card over leaves the clock running,
    // so the time covers both sides.
    clock.current = beginClock(studyTime());
  }, [rated.length]);
  // Has to be a ref: the cleanup on unmounting must see the value set a moment earlier, with no
  // render in between.
  const isOver = useRef(false);
  // An effect event reads the `rated` of the latest render. A plain closure in an effect that runs
  // once would hand over the list from the first render.
  const leave = useEffectEvent(() => {
    if (!isOver.current) onLeft(rated);
  });
  // A way back that leaves the whole screen.
  useEffect(() => () => leave(), []);

  // Also serves the skip button, which works without turning the card. The card is turned back
  // first, so the next one opens on its front. In a round of ten, the ninth rating moves on
  // through `setRated`; the tenth doesn't touch that state, so the last card stays in place while
  // `onFinished` takes over.
  function rate(rating: Rating) {
    if (!card) return;
    const next = [...rated, { card, rating, took: timeTaken(clock.current, studyTime()) }];
    turn(false);
    onRated(next);
    if (next.length < cards.length) return setRated(next);
    // Must come before `onFinished`: the caller may take this screen away in answer, and the
    // cleanup would then report a leaving too.
    isOver.current = true;
    onFinished(next);
  }
  const close = () => {
    // Set first for the same reason, or the unmounting would call `onLeft` a second time.
    isOver.current = true;
    onLeft(rated);
  };
  // A turned card counts as half done. With two of ten rated the bar stands at 20 percent, and at
  // 25 once the third is turned.
  const progress = ((rated.length + (isTurned ? 0.5 : 0)) / cards.length) * 100;
  return (
    <Screen
      title="随机抽查"
      subtitle={`${Math.min(rated.length + 1, cards.length)} / ${cards.length}`}
      onBack={close}
      right={
        <Settled key={rated.length} style={null}>
          <IconButton icon="play-skip-forward-outline" label="跳过" onPress={() => rate('skip')} />
        </Settled>
      }
      foot={
        <View style={styles.foot}>
          {isTurned ? (
            <Settled style={styles.row}>
              <Button
                small
                kind="danger"
                title="记不清"
                onPress={() => rate('forgot')}
                style={styles.choice}
              />
              <Button small kind="soft" title="一般" onPress={() => rate('ok')} style={styles.choice} />
              <Button
                small
                title="记住了"
                onPress={() => rate('good')}
                style={[styles.choice, styles.good]}
              />
            </Settled>
          ) : null}
        </View>
      }
    >
      <View style={[styles.track, { backgroundColor: softBackground }]}>
        <View style={[styles.bar, { width: `${progress}%`, backgroundColor: primary }]} />
      </View>
      {card ? (
        <Side key={rated.length} card={card} isTurned={isTurned} onTurn={() => turn(!isTurned)} />
      ) : null}
    </Screen>
  );
}

type SideProps = { card: ReviewCard; isTurned: boolean; onTurn: () => void };

/**
 * Which side is up is kept by the parent, because rating has to turn the card back. The parent
 * also gives a key per position, so each card gets a fresh scroll view that starts at the top.
 */
function Side({ card, isTurned, onTurn }: SideProps) {
  // `phonetic` and `example` appear on the back only, and only when the card has them.
  const { kind, sourceTitle, front, back, phonetic, example } = card;
  const { cardBackground, border, accentText, softBackground } = usePalette();
  // Every other kind is labelled as a flashcard and keeps the normal text size. A word is set
  // larger, unless its front is longer than `LONGEST_LARGE`.
  const isWord = kind === 'word';
  return (
    <ScrollView contentContainerStyle={styles.page}>
      <Tap dim={0.9} onPress={onTurn} style={styles.side}>
        <View style={[styles.card, { backgroundColor: cardBackground, borderColor: border }]}>
          <View style={styles.head}>
            <Pill label={isWord ? '单词' : '闪卡'} color={accentText} fill={softBackground} />
            <ThemedText type="hint" numberOfLines={1} style={styles.source}>
              {sourceTitle}
            </ThemedText>
          </View>
          <View style={styles.words}>
            {isTurned ? (
              <>
                {phonetic ? <ThemedText type="hint">{phonetic}</ThemedText> : null}
                <ThemedText style={styles.text}>{back}</ThemedText>
                {example ? <ThemedText style={styles.example}>{example}</ThemedText> : null}
              </>
            ) : (
              <ThemedText
                style={[
                  styles.text,
                  isWord && styles.word,
                  isWord && front.length > LONGEST_LARGE && styles.longWord,
                ]}
              >
                {front}
              </ThemedText>
            )}
          </View>
        </View>
        <ThemedText type="hint" style={styles.tip}>
          轻点翻面
        </ThemedText>
      </Tap>
    </ScrollView>
  );
}

/**
 * `longWord` changes the font size alone and keeps the line height of `word`, so it has to follow
 * `word` in the style list.
 */
const styles = StyleSheet.create({
  track: { height: 4 },
  bar: { height: 4 },
  page: { flexGrow: 1, padding: 16 },
  side: { flexGrow: 1, gap: 12 },
  card: { flexGrow: 1, minHeight: 280, borderWidth: 1, borderRadius: 18, padding: 16 },
  head: { flexDirection: 'row', alignItems: 'center', gap: 8 },
  source: { flex: 1 },
  words: { flex: 1, alignItems: 'center', justifyContent: 'center', gap: 12, paddingVertical: 20 },
  text: { fontSize: 20, lineHeight: 31, fontWeight: '600', textAlign: 'center' },
  word: { fontSize: 34, lineHeight: 46, fontWeight: '800' },
  longWord: { fontSize: 24 },
  example: { fontSize: 16, lineHeight: 24, fontStyle: 'italic', textAlign: 'center' },
  tip: { textAlign: 'center' },
  // As high as the buttons, so that nothing moves when they come.
  foot: { minHeight: 46 },
  row: { flexDirection: 'row', gap: 10 },
  choice: { flex: 1, minHeight: 46, borderRadius: 12 },
  good: { backgroundColor: '#15803d' },
});
