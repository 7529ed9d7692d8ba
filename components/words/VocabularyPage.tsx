/*
 * Lists the words of a book or of one unit, each row with the word on the left and its meaning on
 * the right. The route says which unit, the load fetches the cards in one go, and the page keeps
 * what is shown: words on or off, meanings on or off, the order, and the single meanings uncovered
 * by hand. Rows hold no state; they get what they show from the page and report presses back to
 * it. None of these choices is stored, so they start afresh when the page is opened again.
 */
import { router } from 'expo-router';
import { useState } from 'react';
import { FlatList, StyleSheet, View } from 'react-native';
import { Button, IconButton, Loaded, Screen, Tap, ThemedText, usePullToRefresh } from '@/components/ui';
import { loadable } from '@/lib/api/loadable';
import { type WordbookCard, wordbookApi } from '@/lib/api/wordbooks';
import { useLoad } from '@/lib/load';
import { backTo, openPath } from '@/lib/navigation';
import { useIdParam, useTextParam } from '@/lib/route-params';
import { usePalette } from '@/lib/theme/use-theme';
import { bookAt, type WordPlace } from '@/lib/words/place';
import { inAlphabet, maskText } from '@/lib/words/vocabulary';

/**
 * The most words asked for in one request. The page fetches no further batch, so this also bounds
 * the length of the list.
 */
const MOST = 8000;
/**
 * How long, in milliseconds, a press must last to open the details. Both halves of a row share it,
 * so they answer alike.
 */
const HOLD = 400;

/**
 * Without `group_id` the request isn't narrowed to a unit and stands for the whole book.
 */
type Wanted = { content_id: number; group_id?: number };
/**
 * Joining the book comes first and is awaited: if it fails, the words aren't requested and the
 * load as a whole fails. It is part of the load, so it runs again with each reload and has to bear
 * being repeated.
 */
const vocabulary = loadable('words of a book', async ({ content_id, group_id }: Wanted) => {
  await wordbookApi.wordbookJoin({ content_id });
  return (await wordbookApi.wordbookWords({ content_id, group_id, limit: MOST })).cards;
});

/** The words of a unit, or of a whole book, with their meanings covered until they are asked for. */
export function VocabularyPage({ place }: { place: WordPlace }) {
  const groupId = useIdParam('groupId');
  const groupTitle = useTextParam('groupTitle').trim();
  const { border, accentText, cardBackground } = usePalette();
  // A `null` unit id is turned into `undefined`, which leaves the field unset for a whole book.
  const load = useLoad(vocabulary, { content_id: place.contentId, group_id: groupId ?? undefined });
  const refreshControl = usePullToRefresh(load.reload);
  // What the rows read besides their cards is also handed to the list as `extraData`. A further
  // state that changes how rows look belongs there too.
  const [hasWords, setWords] = useState(true);
  const [hasMeanings, setMeanings] = useState(false);
  const [isSorted, setSorted] = useState(false);
  // The ids of meanings uncovered one by one. They count only while `hasMeanings` is false, since
  // otherwise all are shown.
  const [revealed, reveal] = useState<ReadonlySet<number>>(new Set());
  // Works on a copy, because React skips an update that hands it the same set. `delete` returns
  // false when the id wasn't there, which tells the two cases apart: from {3, 7}, toggling 7 gives
  // {3}, and toggling 5 gives {3, 7, 5}.
  const toggle = (id: number) => {
    const next = new Set(revealed);
    if (!next.delete(id)) next.add(id);
    reveal(next);
  };
  return (
    <Screen
      title="词汇列表"
      subtitle={[place.title, groupTitle].filter(Boolean).join(' · ')}
      onBack={backTo(bookAt(place))}
      right={
        <IconButton
          icon="layers-outline"
          label="卡片背诵与听写"
          color={accentText}
          onPress={() => router.push(bookAt(place))}
        />
      }
    >
      <View style={[styles.head, { backgroundColor: cardBackground, borderColor: border }]}>
        <ThemedText type="hint" style={styles.tip}>
          释义默认遮盖：点右侧展开；长按左侧或右侧进入详情
        </ThemedText>
        <View style={styles.row}>
          <Tap onPress={() => setWords(!hasWords)} style={styles.toggle}>
            <ThemedText type="link">{hasWords ? '隐藏英语' : '显示英语'}</ThemedText>
          </Tap>
          <Tap
            onPress={() => {
              // Single choices are dropped on each switch. Otherwise the meanings uncovered
              // earlier would still stand open after hiding them all.
              setMeanings(!hasMeanings);
              reveal(new Set());
            }}
            style={styles.toggle}
          >
            <ThemedText type="link">{hasMeanings ? '隐藏释义' : '显示释义'}</ThemedText>
          </Tap>
        </View>
      </View>
      <Loaded load={load} empty="暂无词条">
        {(cards) => (
          <FlatList
            data={isSorted ? inAlphabet(cards) : cards}
            extraData={[hasWords, hasMeanings, revealed]}
            keyExtractor={({ id }) => String(id)}
            refreshControl={refreshControl}
            contentContainerStyle={styles.list}
            renderItem={({ item }) => (
              <Word
                card={item}
                bookTitle={place.title}
                hasWord={hasWords}
                hasMeaning={hasMeanings || revealed.has(item.id)}
                onToggle={() => hasMeanings || toggle(item.id)}
              />
            )}
          />
        )}
      </Loaded>
      <Button
        small
        title={isSorted ? '原本顺序' : 'A-Z'}
        onPress={() => setSorted(!isSorted)}
        style={styles.order}
      />
    </Screen>
  );
}

type WordProps = {
  card: WordbookCard;
  bookTitle: string;
  hasWord: boolean;
  /**
   * True when all meanings are shown or when this one was uncovered by hand; the row can't tell
   * which.
   */
  hasMeaning: boolean;
  /**
   * Does nothing while all meanings are shown, so a single one can't be covered then.
   */
  onToggle: () => void;
};

/**
 * A long press on either half opens the details, while a short one matters only on the right. The
 * covered meaning is still drawn, at zero opacity under the cover, so the row keeps its height
 * when it opens. The label of the right half therefore names the meaning only once it is
 * uncovered.
 */
function Word({ card, bookTitle, hasWord, hasMeaning, onToggle }: WordProps) {
  const { id, front, back, hint } = card;
  const { border, softBackground } = usePalette();
  const open = () => openPath('/tools/word-memo/word/[flashcardId]', { flashcardId: id, bookTitle });
  return (
    <View style={[styles.word, { borderColor: border }]}>
      <Tap label={`${front}，长按进入单词详情`} delayLongPress={HOLD} onLongPress={open} style={styles.left}>
        <ThemedText numberOfLines={2} style={styles.front}>
          {maskText(hasWord, front)}
        </ThemedText>
        {hint?.trim() ? (
          <ThemedText type="hint" numberOfLines={1} style={styles.hint}>
            {maskText(hasWord, hint)}
          </ThemedText>
        ) : null}
      </Tap>
      <Tap
        label={hasMeaning ? back : `${front}的释义，点击查看`}
        aria-expanded={hasMeaning}
        delayLongPress={HOLD}
        onPress={onToggle}
        onLongPress={open}
        style={[styles.right, { borderColor: border }]}
      >
        {/* The meaning keeps its room while it is covered. */}
        <ThemedText numberOfLines={8} style={[styles.back, !hasMeaning && styles.unseen]}>
          {maskText(true, back)}
        </ThemedText>
        {hasMeaning ? null : (
          <View style={[styles.cover, { backgroundColor: softBackground }]}>
            <ThemedText type="link" style={styles.coverText}>
              点击释义 · 长按详情
            </ThemedText>
          </View>
        )}
      </Tap>
    </View>
  );
}

/**
 * The space under the list keeps the last row clear of the floating order button, which reaches 20
 * + 44 = 64 from the lower edge at its least height.
 */
const styles = StyleSheet.create({
  head: { gap: 4, paddingTop: 10, borderBottomWidth: StyleSheet.hairlineWidth },
  tip: { paddingHorizontal: 16, fontSize: 12, textAlign: 'center' },
  row: { flexDirection: 'row' },
  toggle: { flex: 1, minHeight: 42, alignItems: 'center', justifyContent: 'center' },
  list: { paddingBottom: 90 },
  word: { flexDirection: 'row', borderBottomWidth: StyleSheet.hairlineWidth },
  left: { width: '36%', justifyContent: 'center', gap: 3, paddingVertical: 12, paddingHorizontal: 8 },
  front: { fontSize: 16, fontWeight: '700' },
  hint: { fontSize: 12 },
  right: {
    flex: 1,
    minHeight: 58,
    justifyContent: 'center',
    borderLeftWidth: StyleSheet.hairlineWidth,
    padding: 12,
  },
  back: { fontSize: 15, lineHeight: 22 },
  unseen: { opacity: 0 },
  cover: {
    position: 'absolute',
    top: 6,
    bottom: 6,
    left: 6,
    right: 6,
    borderRadius: 8,
    alignItems: 'center',
    justifyContent: 'center',
  },
  coverText: { fontSize: 12 },
  order: {
    position: 'absolute',
    right: 16,
    bottom: 20,
    minHeight: 44,
    borderRadius: 22,
    backgroundColor: '#be123c',
  },
});
