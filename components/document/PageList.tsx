import { type ReactNode, type Ref, useImperativeHandle, useRef, useState } from 'react';
import {
  type NativeScrollEvent,
  type NativeSyntheticEvent,
  ScrollView,
  type ScrollViewProps,
  StyleSheet,
  Text,
  View,
} from 'react-native';
import { PAGE_RATIO, PageImage } from '@/components/media/PageImage';
import { Tap, useScreenSize } from '@/components/ui';
import { usePalette } from '@/lib/theme/use-theme';
import { useStayed } from '@/lib/use-stayed';

const EDGE = 16;
const GAP = 12;
const CAPTION = 36;
const FOOT = 10;
/** A page counts as being read as soon as its top is this near to the upper edge. */
const NEAR = 80;
/** While a jump is on its way, the pages that it passes aren't told. */
const JUMP_TIME = 500;
/** A picture is fetched once its page has stayed near the window for so long. */
const FLYING_PAST = 120;

export type PageListHandle = { goTo: (page: number) => void };
type Props = Pick<ScrollViewProps, 'refreshControl'> & {
  /** Addresses of the pictures, page 1 first. */
  pages: string[];
  ref?: Ref<PageListHandle>;
  /** Stands over the pages and scrolls with them. */
  head?: ReactNode;
  /** Is told which page is being read. */
  onPage?: (page: number) => void;
  onPress?: (page: number) => void;
};

/**
 * All pages of a document, of which only those near the window are drawn. Their cards are equally high, so that
 * each has its place before it is drawn, and a jump arrives wherever it goes.
 */
export function PageList({ pages, ref, head, onPage, onPress, refreshControl }: Props) {
  const { column, height } = useScreenSize();
  const view = useRef<ScrollView>(null);
  const jumpedAt = useRef(0);
  const scrolledTo = useRef(0);
  const [headHeight, setHeadHeight] = useState(0);
  const [first, setFirst] = useState(0);

  const pageWidth = column - 2 * EDGE;
  const cardHeight = CAPTION + pageWidth / PAGE_RATIO + FOOT;
  const step = cardHeight + GAP;
  const fitting = Math.ceil(height / step) + 1;
  const indexAt = (offset: number) =>
    Math.min(Math.max(Math.floor((offset - headHeight - EDGE) / step), 0), pages.length - 1);

  useImperativeHandle(ref, () => ({
    goTo(page) {
      jumpedAt.current = Date.now();
      const y = headHeight + EDGE + (page - 1) * step - GAP;
      // On a longer way every page in between would be fetched.
      view.current?.scrollTo({ y, animated: Math.abs(y - scrolledTo.current) < 2 * step });
    },
  }));

  function follow({ nativeEvent }: NativeSyntheticEvent<NativeScrollEvent>) {
    const { contentOffset, contentSize, layoutMeasurement } = nativeEvent;
    const { y } = contentOffset;
    scrolledTo.current = y;
    setFirst(indexAt(y));
    if (Date.now() - jumpedAt.current < JUMP_TIME) return;
    const isAtEnd = y > 0 && y + layoutMeasurement.height >= contentSize.height - 1;
    onPage?.(isAtEnd ? pages.length : indexAt(y + NEAR) + 1);
  }

  return (
    <ScrollView
      ref={view}
      onScroll={follow}
      scrollEventThrottle={80}
      showsVerticalScrollIndicator={false}
      refreshControl={refreshControl}
    >
      <View onLayout={({ nativeEvent }) => setHeadHeight(nativeEvent.layout.height)}>{head}</View>
      <View style={{ height: EDGE + pages.length * step }}>
        {pages.map((uri, index) =>
          index < first - 1 || index > first + fitting ? null : (
            <PageCard
              // biome-ignore lint/suspicious/noArrayIndexKey: a page is known by its number.
              key={index}
              uri={uri}
              page={index + 1}
              onPress={onPress}
              style={{ top: EDGE + index * step, width: pageWidth, height: cardHeight }}
            />
          ),
        )}
      </View>
    </ScrollView>
  );
}

type CardProps = {
  uri: string;
  page: number;
  onPress?: (page: number) => void;
  style: { top: number; width: number; height: number };
};

function PageCard({ uri, page, onPress, style }: CardProps) {
  const { cardBackground, icon } = usePalette();
  const hasStayed = useStayed(FLYING_PAST);
  const card = [styles.card, { backgroundColor: cardBackground }, style];
  const content = (
    <>
      <Text numberOfLines={1} style={[styles.caption, { color: icon }]}>
        第 {page} 页
      </Text>
      {hasStayed ? <PageImage uri={uri} page={page} style={{ width: style.width }} /> : null}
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
  card: { position: 'absolute', left: EDGE, borderRadius: 12, overflow: 'hidden' },
  caption: { height: CAPTION, paddingHorizontal: 10, fontSize: 11, lineHeight: CAPTION },
});
