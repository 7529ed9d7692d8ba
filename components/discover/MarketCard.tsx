/*
 * Draws one public item of the discover feed as a card. The item and the present person's id go
 * through cardOf, which settles the wording, the colours and what a press opens; this code lays
 * out the parts that came back and leaves out the empty ones. The body is one press target, while
 * the foot with author, date and action stands outside it so that its parts can be pressed by
 * themselves. Lists that know more than the feed can pass a structure line or another badge.
 */
import { StyleSheet, Text, View } from 'react-native';
import { Button, Tap, ThemedText } from '@/components/ui';
import { Avatar } from '@/components/ui/Avatar';
import type { DiscoverFeedItem } from '@/lib/api/discover';
import { cardOf } from '@/lib/discover/cards';
import { openPath } from '@/lib/navigation';
import { usePerson } from '@/lib/person';
import { useColorScheme, usePalette } from '@/lib/theme/use-theme';

type Props = {
  item: DiscoverFeedItem;
  /** How much stands in it, where that is told in full. */
  structure?: string;
  /** What its kind is called, where that isn't what the discover page calls it. */
  kind?: string;
};

/** Something public: what it is, whose it is, and the way to it. */
export function MarketCard({ item, structure, kind }: Props) {
  const { cardBackground, border } = usePalette();
  const scheme = useColorScheme();
  // The person's id goes in along with the item, so the same item can give another card for
  // another person; with nobody there the id is undefined. The hooks all stand above the early
  // return, as their order must be the same in each render.
  const card = cardOf(item, usePerson()?.id);
  // An item that cardOf has no card for takes up no room, though it still counts as a row in the
  // list around it.
  if (!card) return null;
  const { color, title, meta, description, author, date, own, action, open } = card;
  // Only null or undefined falls back to the card's own badge; an empty string would be kept.
  const badge = kind ?? card.badge;
  // The spoken label joins what is there: without meta and own, badge 课程 and title A give 课程，A.
  // The empty stretching view in the foot keeps date and button at the right even when there is no
  // author. The button needs both action and open, so there is none that does nothing.
  return (
    <View style={[styles.card, { backgroundColor: cardBackground, borderColor: border }]}>
      <Tap label={[badge, title, meta, own].filter(Boolean).join('，')} onPress={open}>
        <View style={styles.badges}>
          <Text style={[styles.badge, { backgroundColor: color[scheme] }]}>{badge}</Text>
          {own ? <Text style={[styles.badge, { backgroundColor: color[scheme] }]}>{own}</Text> : null}
        </View>
        <ThemedText numberOfLines={card.titleLines} style={styles.title}>
          {title}
        </ThemedText>
        {meta ? (
          <ThemedText type="hint" numberOfLines={1} style={styles.small}>
            {meta}
          </ThemedText>
        ) : null}
        <ThemedText type="hint" numberOfLines={card.descriptionLines}>
          {description}
        </ThemedText>
        {structure ? (
          <ThemedText type="hint" numberOfLines={1} style={styles.small}>
            {structure}
          </ThemedText>
        ) : null}
      </Tap>
      {author || date || action ? (
        <View style={styles.foot}>
          {author ? <Author author={author} /> : null}
          <View style={styles.space} />
          {date ? (
            <ThemedText type="hint" style={styles.small}>
              {date}
            </ThemedText>
          ) : null}
          {action && open ? <Button small kind="soft" title={action} onPress={open} /> : null}
        </View>
      ) : null}
    </View>
  );
}

type AuthorProps = { author: { id?: number | null; name: string; avatar?: string | null } };

function Author({ author: { id, name, avatar } }: AuthorProps) {
  // The id becomes text for the address. It can't become the word null there, because the handler
  // is handed on only when id is truthy.
  const open = () => openPath('/user/[userId]', { userId: String(id), nickname: name, avatar: avatar ?? '' });
  return (
    <Tap label={`作者 ${name}`} onPress={id ? open : undefined} style={styles.author}>
      <Avatar url={avatar} size={18} />
      <ThemedText type="hint" numberOfLines={1} style={styles.name}>
        {name}
      </ThemedText>
    </Tap>
  );
}

const styles = StyleSheet.create({
  card: {
    marginBottom: 10,
    borderRadius: 12,
    borderWidth: StyleSheet.hairlineWidth,
    padding: 12,
  },
  badges: { flexDirection: 'row', justifyContent: 'space-between', marginBottom: 6 },
  badge: {
    overflow: 'hidden',
    borderRadius: 5,
    paddingHorizontal: 6,
    fontSize: 11,
    lineHeight: 18,
    fontWeight: '700',
    color: '#ffffff',
  },
  title: { fontSize: 15, lineHeight: 21, fontWeight: '600', marginBottom: 2 },
  small: { fontSize: 12, lineHeight: 18 },
  foot: { minHeight: 34, flexDirection: 'row', alignItems: 'center', gap: 8, marginTop: 4 },
  author: { flexShrink: 1, flexDirection: 'row', alignItems: 'center', gap: 6 },
  name: { flexShrink: 1, fontSize: 12 },
  space: { flex: 1 },
});
