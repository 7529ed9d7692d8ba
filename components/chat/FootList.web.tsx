import { Fragment, useImperativeHandle, useRef } from 'react';
import { ScrollView, StyleSheet } from 'react-native';
import type { FootListProps } from './FootList';

/** The same for a browser, in which a list that is drawn upside down would be read from its last line to its first. */
export function FootList<Item extends { id: string }>({ items, renderItem, ref }: FootListProps<Item>) {
  const list = useRef<ScrollView>(null);
  useImperativeHandle(ref, () => ({
    scrollToFoot: () => list.current?.scrollTo({ y: 0, animated: true }),
  }));
  return (
    <ScrollView
      ref={list}
      showsVerticalScrollIndicator={false}
      style={styles.fromFoot}
      contentContainerStyle={styles.page}
    >
      {items.map((item) => (
        <Fragment key={item.id}>{renderItem(item)}</Fragment>
      ))}
    </ScrollView>
  );
}

const styles = StyleSheet.create({
  fromFoot: { flexDirection: 'column-reverse' },
  page: { flexGrow: 1, flexShrink: 0, paddingHorizontal: 16, paddingTop: 16, paddingBottom: 8 },
});
