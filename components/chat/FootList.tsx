import { type ReactNode, type Ref, useImperativeHandle, useRef } from 'react';
import { FlatList, StyleSheet } from 'react-native';

export type FootListHandle = { scrollToFoot: () => void };
export type FootListProps<Item> = {
  items: Item[];
  renderItem: (item: Item) => ReactNode;
  ref?: Ref<FootListHandle>;
};

/** A list that opens at its foot and stays there, unless one reads further up. */
export function FootList<Item extends { id: string }>({ items, renderItem, ref }: FootListProps<Item>) {
  const list = useRef<FlatList<Item>>(null);
  useImperativeHandle(ref, () => ({
    scrollToFoot: () => list.current?.scrollToOffset({ offset: 0, animated: true }),
  }));
  return (
    <FlatList
      ref={list}
      inverted
      data={items.toReversed()}
      keyExtractor={({ id }) => id}
      renderItem={({ item }) => <>{renderItem(item)}</>}
      keyboardShouldPersistTaps="handled"
      showsVerticalScrollIndicator={false}
      // Whoever reads further up isn't moved by what comes below.
      maintainVisibleContentPosition={{ minIndexForVisible: 1, autoscrollToTopThreshold: 40 }}
      contentContainerStyle={styles.page}
    />
  );
}

const styles = StyleSheet.create({
  // Drawn upside down: its end is what one sees at the top.
  page: { flexGrow: 1, justifyContent: 'flex-end', paddingHorizontal: 16, paddingTop: 8, paddingBottom: 16 },
});
