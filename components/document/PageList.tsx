import { type ReactNode, type Ref, useImperativeHandle, useRef, useState } from 'react';
import {
  FlatList,
  type NativeScrollEvent,
  type NativeSyntheticEvent,
  StyleSheet,
  Text,
  View,
} from 'react-native';
import { Tap, useSafeAreaInsets, useScreenSize } from '@/components/ui';
import { usePalette } from '@/lib/theme/use-theme';
import { PAGE_RATIO, PageImage } from './PageImage';

const EDGE = 16;
const GAP = 12;
const CAPTION = 36;
const FOOT = 10;
/** A page counts as being read as soon as its top is this near to the upper edge. */
const NEAR = 80;
/** While a jump is on its way, the pages that it passes aren't told. */
const JUMP_TIME = 500;

export type PageListHandle = { goTo: (page: number) => void };
type Props = {
  /** Addresses of the pictures, page 1 first. */
  pages: string[];
  ref?: Ref<PageListHandle>;
  /** Stands over the pages and scrolls with them. */
  head?: ReactNode;
  /** Is told which page is being read. */
  onPage?: (page: number) => void;
  onPress?: (page: number) => void;
};

/** All pages of a document, of which only those near the window are drawn. */
export function PageList({ pages, ref, head, onPage, onPress }: Props) {
  const { width } = useScreenSize();
  const { bottom } = useSafeAreaInsets();
  const list = useRef<FlatList<string>>(null);
  const jumpedAt = useRef(0);
  const [headHeight, setHeadHeight] = useState(0);

  const pageWidth = width - 2 * EDGE;
  const length = CAPTION + pageWidth / PAGE_RATIO + FOOT + GAP;
  const offsetOf = (index: number) => headHeight + EDGE + index * length;

  useImperativeHandle(ref, () => ({
    goTo(page) {
      jumpedAt.current = Date.now();
      list.current?.scrollToOffset({ offset: offsetOf(page - 1) - GAP, animated: false });
    },
  }));

  function follow({ nativeEvent }: NativeSyntheticEvent<NativeScrollEvent>) {
    if (Date.now() - jumpedAt.current < JUMP_TIME) return;
    const { contentOffset, contentSize, layoutMeasurement } = nativeEvent;
    const isAtEnd =
      contentOffset.y > 0 && contentOffset.y + layoutMeasurement.height >= contentSize.height - 1;
    const page = Math.floor((contentOffset.y + NEAR - offsetOf(0)) / length) + 1;
    onPage?.(isAtEnd ? pages.length : Math.min(Math.max(page, 1), pages.length));
  }

  return (
    <FlatList
      ref={list}
      data={pages}
      keyExtractor={(_, index) => String(index)}
      getItemLayout={(_, index) => ({ index, length, offset: offsetOf(index) })}
      initialNumToRender={2}
      maxToRenderPerBatch={2}
      windowSize={3}
      scrollEventThrottle={80}
      onScroll={onPage && follow}
      showsVerticalScrollIndicator={false}
      contentContainerStyle={{ paddingBottom: bottom + EDGE - GAP }}
      ListHeaderComponent={
        <View onLayout={({ nativeEvent }) => setHeadHeight(nativeEvent.layout.height)}>{head}</View>
      }
      ListHeaderComponentStyle={styles.head}
      renderItem={({ item, index }) => (
        <PageCard uri={item} page={index + 1} width={pageWidth} onPress={onPress} />
      )}
    />
  );
}

type CardProps = { uri: string; page: number; width: number; onPress?: (page: number) => void };

function PageCard({ uri, page, width, onPress }: CardProps) {
  const { cardBackground, icon } = usePalette();
  const card = [styles.card, { width, backgroundColor: cardBackground }];
  const content = (
    <>
      <Text numberOfLines={1} style={[styles.caption, { color: icon }]}>
        第 {page} 页
      </Text>
      <PageImage uri={uri} page={page} style={{ width }} />
    </>
  );
  if (!onPress) return <View style={card}>{content}</View>;
  return (
    <Tap label={`第 ${page} 页`} dim={0.9} onPress={() => onPress(page)} style={card}>
      {content}
    </Tap>
  );
}

const styles = StyleSheet.create({
  head: { marginBottom: EDGE },
  card: {
    alignSelf: 'center',
    marginBottom: GAP,
    paddingBottom: FOOT,
    borderRadius: 12,
    overflow: 'hidden',
  },
  caption: { height: CAPTION, paddingHorizontal: 10, fontSize: 11, lineHeight: CAPTION },
});
