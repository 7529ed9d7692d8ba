import { useIsFocused } from 'expo-router';
import { useEffect, useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { StarPill } from '@/components/study/BottomBar';
import { Icon, Loaded, NOTHING_YET, Screen, Settled, Tap, ThemedText, WaitingCards } from '@/components/ui';
import type { CardMark } from '@/lib/flashcards/card-marks';
import type { MarkedCard } from '@/lib/flashcards/marked-cards';
import { DEFAULT_SETTINGS } from '@/lib/flashcards/settings';
import { useInnerSteps } from '@/lib/inner-steps';
import type { Load } from '@/lib/load';
import { usePalette } from '@/lib/theme/use-theme';
import { DOUBLE_PRESS, useStayed } from '@/lib/use-stayed';
import { FlipCard } from './FlipCard';
import type { CardStars } from './MarkedCardRow';

const SETTINGS = { ...DEFAULT_SETTINGS, showHintOnBack: false };

type Props = { mark: CardMark; load: Load<MarkedCard[]>; stars: CardStars; start: number };

/** Turns over the marked cards of a deck one by one, from `start` on. Nothing of it is recorded. */
export function CardReview({ mark, load, stars, start }: Props) {
  const [{ place, isFlipped }, show] = useState({ place: start, isFlipped: false });
  const cards = load.data ?? [];
  const last = cards.length - 1;
  // Where a card is taken out, the next one shows, or the one before.
  const at = Math.max(0, Math.min(place, last));
  const card = cards[at];
  const flip = () => show({ place: at, isFlipped: !isFlipped });
  const goTo = (next: number) => show({ place: next, isFlipped: false });
  const close = useClosing(load.data?.length === 0);
  return (
    <Screen
      title={mark.deckTitle}
      subtitle={card ? `${at + 1} / ${cards.length}` : NOTHING_YET}
      onBack={close}
      foot={
        card ? (
          <View style={styles.steps}>
            <Step emoji="👈" title="上一张" disabled={at === 0} onPress={() => goTo(at - 1)} />
            <Step emoji="🔄" title="翻转" onPress={flip} />
            <Step emoji="👉" title="下一张" disabled={at === last} onPress={() => goTo(at + 1)} />
          </View>
        ) : null
      }
    >
      <Loaded load={load} waiting={<WaitingCards heights={[120, 120, 120]} />}>
        {() =>
          card ? (
            <Settled>
              <ScrollView key={card.markId} contentContainerStyle={styles.page}>
                <Head card={card} stars={stars} />
                <FlipCard
                  card={card}
                  settings={SETTINGS}
                  isFlipped={isFlipped}
                  face={isFlipped ? '背面 · 答案' : '正面 · 问题'}
                  hint="点击翻转"
                  onFlip={flip}
                />
                {stars.remove ? <RemoveStar onPress={() => stars.remove?.(card)} /> : null}
              </ScrollView>
            </Settled>
          ) : null
        }
      </Loaded>
    </Screen>
  );
}

/** The way back to the list, which is also taken when there is nothing left to review. */
function useClosing(isOver: boolean) {
  const steps = useInnerSteps();
  const isFocused = useIsFocused();
  const close = () => steps.back(1, { card: undefined });
  // biome-ignore lint/correctness/useExhaustiveDependencies: once.
  useEffect(() => {
    if (isOver && isFocused) close();
  }, [isOver, isFocused]);
  return steps.beneath ? undefined : close;
}

function Head({ card, stars: { isStarred, busy, toggle } }: { card: MarkedCard; stars: CardStars }) {
  const { softBackground, border, text } = usePalette();
  const starred = isStarred(card);
  return (
    <View style={styles.head}>
      <ThemedText type="hint" numberOfLines={1} style={[styles.deck, !toggle && styles.alone]}>
        {card.contentTitle}
      </ThemedText>
      {toggle ? (
        <StarPill
          starred={starred}
          busy={busy}
          ink={text}
          fill={starred ? softBackground : border}
          onPress={() => toggle(card)}
        />
      ) : null}
    </View>
  );
}

/** A second press isn't meant for the star of the card that comes next. */
const RemoveStar = ({ onPress }: { onPress: () => void }) => (
  <Tap onPress={onPress} style={[styles.remove, !useStayed(DOUBLE_PRESS) && styles.deaf]}>
    <Icon name="star" size={18} color="#f59e0b" />
    <ThemedText style={styles.removeTitle}>取消收藏</ThemedText>
  </Tap>
);

type StepProps = { emoji: string; title: string; disabled?: boolean; onPress: () => void };

function Step({ emoji, title, disabled, onPress }: StepProps) {
  const { softBackground } = usePalette();
  return (
    <Tap
      label={title}
      disabled={disabled}
      onPress={onPress}
      style={[styles.step, { backgroundColor: softBackground }]}
    >
      <ThemedText style={styles.emoji}>{emoji}</ThemedText>
      <ThemedText style={styles.stepTitle}>{title}</ThemedText>
    </Tap>
  );
}

const styles = StyleSheet.create({
  page: { gap: 14, padding: 16 },
  head: { minHeight: 40, flexDirection: 'row', alignItems: 'center', gap: 12 },
  deck: { flex: 1 },
  alone: { textAlign: 'center' },
  remove: {
    minHeight: 44,
    alignSelf: 'center',
    flexDirection: 'row',
    alignItems: 'center',
    gap: 6,
    paddingHorizontal: 16,
  },
  deaf: { pointerEvents: 'none' },
  removeTitle: { fontSize: 14, fontWeight: '600' },
  steps: { flexDirection: 'row', gap: 10 },
  step: { flex: 1, minHeight: 56, alignItems: 'center', justifyContent: 'center', gap: 2, borderRadius: 14 },
  emoji: { fontSize: 20, lineHeight: 26 },
  stepTitle: { fontSize: 13, fontWeight: '600' },
});
