/*
 * Lays out a page with two lists: what the learner has joined and what can be found, filtered by a
 * row of categories. It is generic over the item; the caller supplies the two requests and draws
 * the cards, while this code loads, reloads and edits the lists. Cards get callbacks that take
 * changed fields, and those edits go into the loaded data without another request. The found part
 * waits until the learner's own list is no longer awaited.
 */
import { type ReactNode, useEffect, useEffectEvent, useRef, useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import {
  Card,
  ChipRow,
  type EmptyProps,
  EmptyState,
  Loaded,
  SignedIn,
  TabScreen,
  ThemedText,
  usePullToRefresh,
} from '@/components/ui';
import type { Loadable } from '@/lib/api/loadable';
import { formatDateKeyLocal } from '@/lib/days';
import { changeLoaded, isAwaited, type Load, useLoad } from '@/lib/load';
import { useNow } from '@/lib/use-now';

/**
 * The id is what joins the two lists: it is the React key and decides which entry is changed or
 * moved, so it must be unique within a list.
 */
type Item = { id: number; icon?: string | null; category?: string | null };

type Props<Of extends Item> = {
  title: string;
  right?: ReactNode;
  mineTitle: string;
  foundTitle: string;
  categories: string[];
  /**
   * Takes no parameters, so there is one list of the learner's own, whatever category is chosen.
   */
  getMine: Loadable<undefined, Of[]>;
  getFound: Loadable<{ category?: string }, Of[]>;
  /** What is said where there is none of a category, and none at all. */
  noneFound: string;
  /**
   * Appears beneath noneFound, and only when both lists have loaded empty and no single category
   * is chosen. While a list has no data yet, its length is undefined and not 0, so this does not
   * flash up during loading.
   */
  none: EmptyProps;
  /** What stands in the card of one that the learner has joined; `change` puts in what the server took. */
  renderMine: (item: Of, change: (fields: Partial<Of>) => unknown) => ReactNode;
  /** `join` moves it to the learner's own, with what has changed in it. */
  renderFound: (item: Of, join: (fields: Partial<Of>) => unknown) => ReactNode;
};

/**
 * Label and value in one: it heads the chips, is the first choice, and goes to getFound as the
 * category like any other, so the request must understand it as no filter.
 */
const WHOLE = '全部';

/** Something to belong to: what the learner has joined, and what else there is, by category. */
export const JoinPage = <Of extends Item>(props: Props<Of>) => (
  <SignedIn title={props.title}>
    <Joining {...props} />
  </SignedIn>
);

/**
 * Apart from JoinPage so that its hooks, and with them both requests, start only when SignedIn
 * draws its children.
 */
function Joining<Of extends Item>({
  title,
  right,
  mineTitle,
  foundTitle,
  categories,
  getMine,
  getFound,
  noneFound,
  none,
  renderMine,
  renderFound,
}: Props<Of>) {
  const [category, setCategory] = useState(WHOLE);
  const mine = useLoad(getMine, undefined);
  // The category is part of the request, so choosing another chip asks for another list while the
  // learner's own stays untouched.
  const found = useLoad(getFound, { category }) as Load<Of[]>;
  // What was done today is to be done again tomorrow.
  const today = formatDateKeyLocal(useNow());
  // Lets the effect below call the current reload without naming it as a dependency. The effect
  // then follows the date alone and not every render that brings a new function.
  const reloadMine = useEffectEvent(mine.reload);
  // Starts as the current day, so the first run of the effect finds no difference and does not
  // repeat the load that useLoad makes.
  const shownOn = useRef(today);
  // A page left open past midnight reloads the learner's own list once, which renews marks such as
  // today's check-in. The ref is set after the comparison; the other way round they would always
  // be equal.
  useEffect(() => {
    if (shownOn.current !== today) reloadMine();
    shownOn.current = today;
  }, [today]);
  // Both lists are asked for at once, and the pull counts as done when both have answered.
  const refreshControl = usePullToRefresh(() => Promise.all([mine.reload(), found.reload()]));

  // Replaces only the entry with this id by a merged copy. The others keep their identity and the
  // list its order.
  const changeMine = (item: Of, fields: Partial<Of>) =>
    mine.change((list) => list.map((one) => (one.id === item.id ? { ...one, ...fields } : one)));
  // Works on getFound and not on the list in view, so the item also goes from the lists loaded for
  // other categories.
  const join = (item: Of, fields: Partial<Of>) => {
    // It stands under several categories.
    changeLoaded(getFound, (list) => list.filter(({ id }) => id !== item.id));
    // Any entry with the same id is dropped before the item is added at the end, so joining twice
    // leaves one card and no duplicate key.
    mine.change((list) => [...list.filter(({ id }) => id !== item.id), { ...item, ...fields }]);
  };
  return (
    <TabScreen title={title} right={right}>
      <ScrollView refreshControl={refreshControl} contentContainerStyle={styles.page}>
        <Loaded load={mine}>
          {(list) =>
            list.length ? (
              <>
                <ThemedText type="heading">{mineTitle}</ThemedText>
                {list.map((item) => (
                  <Card key={item.id} style={styles.card}>
                    {renderMine(item, (fields) => changeMine(item, fields))}
                  </Card>
                ))}
              </>
            ) : null
          }
        </Loaded>
        {isAwaited(mine) ? null : (
          <>
            <ThemedText type="heading">{foundTitle}</ThemedText>
            <ChipRow
              filled
              inset={16}
              options={[WHOLE, ...categories].map((value) => ({ value, label: value }))}
              value={category}
              onChange={setCategory}
            />
            <Loaded load={found}>
              {(list) =>
                list.length ? (
                  list.map((item) => (
                    <Card key={item.id} style={styles.card}>
                      {renderFound(item, (fields) => join(item, fields))}
                    </Card>
                  ))
                ) : (
                  <ThemedText type="hint" style={styles.none}>
                    {noneFound}
                  </ThemedText>
                )
              }
            </Loaded>
            {mine.data?.length === 0 && found.data?.length === 0 && category === WHOLE ? (
              <EmptyState {...none} />
            ) : null}
          </>
        )}
      </ScrollView>
    </TabScreen>
  );
}

/**
 * The props of the head that group and topic cards share.
 */
type HeadProps = {
  /**
   * Drawn as text and not looked up as an icon name, so it should be a character such as an emoji.
   */
  icon?: string | null;
  title: string;
  tag?: ReactNode;
  text?: string | null;
  /**
   * The most lines the text may take before it is cut; the title always keeps to one.
   */
  lines: number;
};

/** Who or what it is. */
export const JoinHead = ({ icon, title, tag, text, lines }: HeadProps) => (
  <View style={styles.head}>
    <ThemedText style={styles.icon}>{icon}</ThemedText>
    <View style={styles.words}>
      <View style={styles.titleLine}>
        <ThemedText numberOfLines={1} style={styles.title}>
          {title}
        </ThemedText>
        {tag}
      </View>
      {text ? (
        <ThemedText type="hint" numberOfLines={lines}>
          {text}
        </ThemedText>
      ) : null}
    </View>
  </View>
);

/**
 * The title may shrink but not grow, so a long one is cut and leaves room for the tag, while a
 * short one has the tag right beside it.
 */
const styles = StyleSheet.create({
  page: { gap: 12, padding: 16, paddingBottom: 28 },
  card: { gap: 12, padding: 14 },
  none: { padding: 16, textAlign: 'center' },
  head: { flexDirection: 'row', gap: 12 },
  icon: { fontSize: 30, lineHeight: 40 },
  words: { flex: 1, gap: 2 },
  titleLine: { flexDirection: 'row', alignItems: 'center', gap: 8 },
  title: { flexShrink: 1, fontSize: 15, fontWeight: '700' },
});
