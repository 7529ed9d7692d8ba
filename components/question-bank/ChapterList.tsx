import type { ComponentProps, ReactElement, ReactNode } from 'react';
import { FlatList, StyleSheet, View } from 'react-native';
import { useChapterColors } from '@/components/study/ChapterProgress';
import { Icon, Tap } from '@/components/ui';
import { type Chapter, type ChapterRow, useChapterTree } from '@/lib/question-bank/chapter-tree';

type Props<One> = Pick<ComponentProps<typeof FlatList>, 'refreshControl'> & {
  chapters: One[];
  /** What a card says of its chapter. */
  card: (chapter: One) => ReactNode;
  /** What a line on an open card says of one further down. */
  line: (chapter: One) => ReactNode;
  /** What a chapter without others below it leads to. Without this only folding is left to a press. */
  onOpen?: (chapter: One) => void;
  header?: ReactElement;
  footer?: ReactElement;
};

/** The chapters of a bank, each of the highest on a card that unfolds. The page that holds it is this list. */
export function ChapterList<One extends Chapter>({
  chapters,
  card,
  line,
  onOpen,
  header,
  footer,
  refreshControl,
}: Props<One>) {
  const { rows, toggle } = useChapterTree(chapters);
  return (
    <FlatList
      data={rows}
      keyExtractor={({ chapter }) => String(chapter.id)}
      refreshControl={refreshControl}
      contentContainerStyle={styles.page}
      windowSize={5}
      ListHeaderComponent={header}
      ListFooterComponent={footer}
      renderItem={({ item }) => (
        <Row row={item} onToggle={() => toggle(item.chapter)} onOpen={onOpen && (() => onOpen(item.chapter))}>
          {item.depth ? line(item.chapter) : card(item.chapter)}
        </Row>
      )}
    />
  );
}

type RowProps = {
  row: ChapterRow<Chapter>;
  onToggle: () => void;
  onOpen?: () => void;
  children: ReactNode;
};

function Row({ row, onToggle, onOpen, children }: RowProps) {
  const { place, depth, hasChildren, isOpen, isLast } = row;
  const { fill, color } = useChapterColors(place);
  const onPress = hasChildren ? onToggle : onOpen;
  const leads = depth ? hasChildren && !onOpen : onPress;
  const style = [
    styles.row,
    depth ? [styles.line, { paddingLeft: 16 * depth }] : styles.card,
    isLast && styles.last,
    { backgroundColor: fill },
  ];
  const content = (
    <>
      {children}
      {leads ? (
        <Icon name={isOpen ? 'chevron-down' : 'chevron-forward'} size={depth ? 16 : 20} color={color} />
      ) : null}
    </>
  );
  if (!onPress) return <View style={style}>{content}</View>;
  return (
    <Tap onPress={onPress} aria-expanded={hasChildren ? isOpen : undefined} style={style}>
      {content}
    </Tap>
  );
}

const styles = StyleSheet.create({
  page: { paddingHorizontal: 16, paddingBottom: 16 },
  row: { flexDirection: 'row', alignItems: 'center', gap: 8, paddingRight: 16 },
  card: {
    marginTop: 12,
    padding: 16,
    borderTopLeftRadius: 16,
    borderTopRightRadius: 16,
  },
  line: {
    minHeight: 44,
    paddingVertical: 10,
    borderTopWidth: StyleSheet.hairlineWidth,
    borderColor: 'rgba(120, 130, 140, 0.3)',
  },
  last: { borderBottomLeftRadius: 16, borderBottomRightRadius: 16 },
});
