import { StyleSheet, View } from 'react-native';
import { Card, Icon, PlaceBadge, Tap, ThemedText } from '@/components/ui';
import type { MarkedCard } from '@/lib/flashcards/marked-cards';
import { usePalette } from '@/lib/theme/use-theme';
import { DOUBLE_PRESS, useStayed } from '@/lib/use-stayed';

/** What the learner can do here with the star of a card: take it away with the card, or turn it. */
export type CardStars = {
  isStarred: (card: MarkedCard) => boolean;
  busy?: boolean;
  remove?: (card: MarkedCard) => void;
  toggle?: (card: MarkedCard) => void;
};

type Props = { card: MarkedCard; place: number; stars: CardStars; onOpen: () => void };

export function MarkedCardRow({ card, place, stars, onOpen }: Props) {
  const { accentText, softBackground } = usePalette();
  const star = <Icon name="star" size={20} color="#f59e0b" />;
  const { remove } = stars;
  // Where a row has gone, the next one comes to lie under the finger.
  const hasSettled = useStayed(DOUBLE_PRESS, place);
  const showsStar = !remove && stars.isStarred(card);
  const label = [card.front, card.contentTitle, showsStar && '已收藏'].filter(Boolean).join('，');
  return (
    <Card style={styles.row}>
      <Tap label={label} onPress={onOpen} style={styles.main}>
        <PlaceBadge place={place + 1} color={accentText} fill={softBackground} />
        <View style={styles.words}>
          <ThemedText numberOfLines={2} style={styles.front}>
            {card.front}
          </ThemedText>
          <ThemedText type="hint" numberOfLines={1}>
            {card.contentTitle}
          </ThemedText>
        </View>
        {showsStar ? star : null}
      </Tap>
      {remove ? (
        <Tap
          label={`取消收藏，${card.front}`}
          onPress={() => remove(card)}
          style={[styles.star, !hasSettled && styles.deaf]}
        >
          {star}
        </Tap>
      ) : null}
    </Card>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row' },
  main: { flex: 1, flexDirection: 'row', alignItems: 'center', gap: 12, padding: 14 },
  words: { flex: 1, gap: 4 },
  front: { fontSize: 15, lineHeight: 22 },
  deaf: { pointerEvents: 'none' },
  star: { width: 52, alignItems: 'center', justifyContent: 'center' },
});
