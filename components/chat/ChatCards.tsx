/*
 * Draws the cards that an assistant can put in a message: a tool to open, a calendar entry, a
 * question, and a plain record for the rest. Calendar and question cards share a bar and a pair of
 * buttons, and are drawn from the card's confirmed and dismissed flags alone. A tap on a button
 * only reports the action upwards; the card looks different once it comes back with other flags.
 */
import type { ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { Icon, Settled, Tap, ThemedText } from '@/components/ui';
import { type ChatCard, firstDayOf, type PluginCard, textIn } from '@/lib/chat/cards';
import { openPath } from '@/lib/navigation';
import { MONOSPACE } from '@/lib/theme/faces';
import { usePalette } from '@/lib/theme/use-theme';

/**
 * The bar and the words of a confirmed card share this colour.
 */
const GREEN = '#4caf50';

type PluginProps = { card: PluginCard; onTap: (card: PluginCard) => void };

/** Offers to open one of the app's tools, or a web page. */
export function PluginSuggestCard({ card, onTap }: PluginProps) {
  // The whole card is handed back on a tap, since the choice between web page, tool and message is
  // made by the caller. The border's 30 and the icon's 15 are hex opacities added to the primary
  // colour, about 19 and 8 percent, so that colour has to have six hex digits.
  const { title, description, icon, badge, reason } = card;
  const { cardBackground, border, primary, accentText } = usePalette();
  return (
    <View style={styles.suggestion}>
      {reason ? <ThemedText type="hint">{reason}</ThemedText> : null}
      <Tap
        label={`${title}，立即体验`}
        onPress={() => onTap(card)}
        style={[styles.plugin, { backgroundColor: cardBackground, borderColor: `${primary}30` }]}
      >
        <View style={styles.pluginHead}>
          <View style={[styles.pluginIcon, { backgroundColor: `${primary}15` }]}>
            <Text style={styles.emoji}>{icon || '🔌'}</Text>
          </View>
          <View style={styles.words}>
            <View style={styles.titleRow}>
              <ThemedText style={styles.title}>{title}</ThemedText>
              {badge ? <Text style={[styles.badge, { backgroundColor: primary }]}>{badge}</Text> : null}
            </View>
            {description ? (
              <ThemedText type="hint" numberOfLines={2}>
                {description}
              </ThemedText>
            ) : null}
          </View>
        </View>
        <View style={[styles.pluginFoot, { borderColor: border }]}>
          <Text style={[styles.try, { backgroundColor: accentText }]}>立即体验 →</Text>
        </View>
      </Tap>
    </View>
  );
}

/**
 * The bar takes the given colour, while the background follows the theme. Fading dims the children
 * along with the card, for one that is over and done with.
 */
type BarredProps = { color: string; faded?: boolean; children: ReactNode };

/** A bar in a colour says at a glance how things stand. */
function Barred({ color, faded, children }: BarredProps) {
  const { cardBackground } = usePalette();
  return (
    <View
      style={[
        styles.barred,
        { backgroundColor: cardBackground, borderLeftColor: color },
        faded && styles.faded,
      ]}
    >
      {children}
    </View>
  );
}

/**
 * Both labels come from the card that uses it; the action is one of two fixed words, whatever the
 * labels say.
 */
type ChoiceProps = { yes: string; no: string; act: (action: 'confirm' | 'dismiss') => void };

function Choice({ yes, no, act }: ChoiceProps) {
  // The buttons keep no pressed or waiting state, so they go away only when the card is drawn
  // again as confirmed or dismissed.
  const { primary, softBackground, mutedIcon } = usePalette();
  return (
    <View style={styles.choice}>
      <Tap onPress={() => act('confirm')} style={[styles.pill, { backgroundColor: primary }]}>
        <Text style={styles.yes}>{yes}</Text>
      </Tap>
      <Tap onPress={() => act('dismiss')} style={[styles.pill, { backgroundColor: softBackground }]}>
        <Text style={[styles.no, { color: mutedIcon }]}>{no}</Text>
      </Tap>
    </View>
  );
}

type ActionCardProps = { card: ChatCard; onAction: ChoiceProps['act'] };

/**
 * Something for the calendar, which goes there once the learner agrees, and from then on leads there. What changes an entry
 * says so on its button.
 */
export function CalendarCard({ card, onAction }: ActionCardProps) {
  const { primary, mutedIcon } = usePalette();
  // Read before the branches, as the entry keeps its name in the confirmed card and in the open
  // one.
  const [name, location] = [textIn(card, 'eventTitle'), textIn(card, 'location')];
  const [start, end] = [textIn(card, 'timeStart'), textIn(card, 'timeEnd')];
  // The hours are added only when both are there: a label of 5月3日 with 09:00 and 10:00 gives "5月3日
  // · 09:00–10:00", while a start without an end leaves just the label.
  const time = textIn(card, 'dateLabel') + (start && end ? ` · ${start}–${end}` : '');
  // Looked at before dismissed, so a card with both flags shows as confirmed. In this state the
  // whole card is a button that opens the calendar at the entry's first day.
  if (card.confirmed)
    return (
      <Settled style={null}>
        <Tap
          label={`${name}，已加入日历，去看看`}
          onPress={() => openPath('/calendar', { date: firstDayOf(card) })}
        >
          <Barred color={GREEN}>
            <View style={styles.titleRow}>
              <View style={styles.words}>
                <Text style={styles.done}>✅ 已加入日历</Text>
                <ThemedText style={styles.title}>{name}</ThemedText>
                <ThemedText type="hint">{time}</ThemedText>
              </View>
              <Icon name="chevron-forward" size={20} color={mutedIcon} />
            </View>
          </Barred>
        </Tap>
      </Settled>
    );
  // Two endings share this flag: wasWritten tells an entry that was in the calendar and then
  // changed or cancelled from one that was ignored. Neither can be tapped any more.
  if (card.dismissed)
    return (
      <Barred color="#cccccc" faded>
        <ThemedText type="hint">{card.wasWritten ? '已更改或取消' : '已忽略'}</ThemedText>
      </Barred>
    );
  // Still open: the place is shown only here, and a nameless entry gets a general title. The
  // button's own text comes from the card, so that it can say something other than adding.
  return (
    <Barred color={primary}>
      <ThemedText style={styles.title}>{name || '日程'}</ThemedText>
      <ThemedText type="hint">📅 {time}</ThemedText>
      {location ? <ThemedText type="hint">📍 {location}</ThemedText> : null}
      <Choice yes={textIn(card, 'confirmText') || '加入日历'} no="忽略" act={onAction} />
    </Barred>
  );
}

/** A question that the assistant can't decide. */
export function ConfirmCard({ card, onAction }: ActionCardProps) {
  const { primary } = usePalette();
  // Used twice, on the button and in the confirmed card: a text of "删除" is first the button and
  // later "✅ 删除". Each has its own words for when it is empty.
  const yes = textIn(card, 'confirmText');
  if (card.confirmed)
    return (
      <Barred color={GREEN}>
        <Text style={styles.done}>✅ {yes || '已确认'}</Text>
      </Barred>
    );
  // Reached only when the card isn't confirmed; the question itself is no longer shown.
  if (card.dismissed)
    return (
      <Barred color="#cccccc" faded>
        <ThemedText type="hint">已取消</ThemedText>
      </Barred>
    );
  // Question and both labels have defaults, so a card that lacks them can still be answered.
  return (
    <Barred color={primary}>
      <ThemedText>{textIn(card, 'question') || '是否确认？'}</ThemedText>
      <Choice yes={yes || '确认'} no={textIn(card, 'cancelText') || '取消'} act={onAction} />
    </Barred>
  );
}

/** For whatever has no card of its own. */
export function GenericChatCard({ card }: { card: ChatCard }) {
  // Shows the type and the start of the card as indented JSON. The cut at 300 characters counts
  // spaces and line breaks too, so the record can end in the middle of a value; it is for reading,
  // not for parsing.
  const { softBackground, text } = usePalette();
  const intro = textIn(card, 'intro');
  return (
    <View style={[styles.generic, { backgroundColor: softBackground }]}>
      {intro ? <ThemedText>{intro}</ThemedText> : null}
      <ThemedText>📋 {card.type}</ThemedText>
      <Text style={[styles.record, { color: text }]}>{JSON.stringify(card, null, 2).slice(0, 300)}</Text>
    </View>
  );
}

/**
 * Badge and button text hide their overflow because iOS doesn't round the background of a Text
 * without it. A pill's radius of 17 is half its minHeight of 34, which makes the ends round.
 */
const styles = StyleSheet.create({
  suggestion: { gap: 6 },
  plugin: { borderWidth: 1, borderRadius: 14, overflow: 'hidden' },
  pluginHead: { flexDirection: 'row', gap: 12, padding: 12 },
  pluginIcon: { width: 44, height: 44, borderRadius: 12, alignItems: 'center', justifyContent: 'center' },
  emoji: { fontSize: 22 },
  words: { flex: 1, gap: 3 },
  titleRow: { flexDirection: 'row', alignItems: 'center', gap: 6 },
  title: { flexShrink: 1, fontSize: 15, fontWeight: '600' },
  badge: {
    overflow: 'hidden',
    borderRadius: 8,
    paddingHorizontal: 6,
    paddingVertical: 1,
    fontSize: 10,
    fontWeight: '700',
    color: '#ffffff',
  },
  pluginFoot: { alignItems: 'flex-end', borderTopWidth: StyleSheet.hairlineWidth, padding: 10 },
  try: {
    overflow: 'hidden',
    borderRadius: 14,
    paddingHorizontal: 12,
    paddingVertical: 5,
    fontSize: 12,
    fontWeight: '600',
    color: '#ffffff',
  },
  barred: { gap: 6, borderRadius: 12, borderLeftWidth: 4, padding: 12 },
  faded: { opacity: 0.6 },
  done: { color: GREEN, fontSize: 13, fontWeight: '600' },
  choice: { flexDirection: 'row', gap: 10, marginTop: 6 },
  pill: { flex: 1, minHeight: 34, borderRadius: 17, alignItems: 'center', justifyContent: 'center' },
  yes: { color: '#ffffff', fontSize: 13, fontWeight: '600' },
  no: { fontSize: 13 },
  generic: { gap: 6, borderRadius: 12, padding: 12 },
  record: { fontSize: 11, lineHeight: 16, fontFamily: MONOSPACE },
});
