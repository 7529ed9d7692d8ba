/*
 * Draws one entry of a library list as a card: a mark, a title, a line of facts and, where
 * allowed, a remove button. The row's kind picks a function from a table, which turns that kind's
 * data into one common look, and the view then picks which of the look's two fact lists is shown.
 * Opening and what follows a removal are left to the caller, who gets the whole row back through
 * the callbacks.
 */
import type { ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { CutTitle, Icon, RemoveButton, Tap } from '@/components/ui';
import { getRecentFileTypeLabel } from '@/lib/library/formats';
import { removalOf } from '@/lib/library/removal';
import type { LibraryRow as Row, RowOf } from '@/lib/library/rows';
import { folderSize, getContentIconPreviewUri, getDisplayTitle, getSizeLabel } from '@/lib/library/titles';
import { getQuestionBankCategoryLabel } from '@/lib/question-bank/categories';
import { getRelativeTime } from '@/lib/time';
import { ChannelMark, FormatMark } from './LeadingMark';

export type ListView = 'recent' | 'all';
type Look = {
  mark: ReactNode;
  badge: string;
  title: string;
  /** What stands under the title when the row is listed by its time, and when it isn't. */
  recent: string[];
  all: string[];
};

/**
 * The mapped type demands an entry for each kind, so a kind added to the row type won't compile
 * until it has a look here. An empty string in a fact list means there is nothing to say; the
 * component drops it.
 */
const LOOKS: { [Kind in Row['kind']]: (row: RowOf<Kind>) => Look } = {
  content: ({ data, format, time }) => ({
    mark: <FormatMark format={format} previewUri={getContentIconPreviewUri(data)} />,
    badge: getRecentFileTypeLabel(data.content_format),
    title: getDisplayTitle(data),
    recent: [getRelativeTime(time), getSizeLabel(data)],
    all: [data.formatted_date ?? '', getSizeLabel(data)],
  }),
  folder: ({ data }) => ({
    mark: <FormatMark format="folder" />,
    badge: '文件夹',
    title: data.title,
    recent: [],
    all: [folderSize(data) || '0 项'],
  }),
  course: ({ data, time }) => {
    // The learner's own progress decides the total first, then the course's node count, then 0.
    // With a total of 12 and 3 completed the text is "已学 3/12 小节"; with a total of 0 it is empty,
    // and the full list falls back to the bare node count.
    const total = data.user_progress?.total_nodes ?? data.node_count ?? 0;
    const progress = total > 0 ? `已学 ${data.user_progress?.completed_nodes ?? 0}/${total} 小节` : '';
    return {
      mark: <FormatMark format="course" />,
      badge: '课程',
      title: data.title,
      recent: [getRelativeTime(time), progress],
      all: [progress || `${data.node_count ?? 0} 小节`],
    };
  },
  bank: ({ data }) => {
    // The type check keeps a count of 0, shown as "0 题", and leaves the text out only when there
    // is no number.
    const questions = typeof data.question_count === 'number' ? `${data.question_count} 题` : '';
    return {
      mark: <FormatMark format="quiz" />,
      badge: getQuestionBankCategoryLabel(data.category),
      title: data.title,
      recent: [questions],
      all: [questions, data.subject ?? ''],
    };
  },
  channel: ({ data, time }) => {
    const episodes = `${data.episode_count} 期`;
    // A channel with 0 subscribers still says so; only a missing count hides the fact.
    const subscribers = data.subscriber_count ?? null;
    return {
      mark: <ChannelMark />,
      badge: '频道',
      title: data.title,
      recent: [getRelativeTime(time) || episodes],
      all: [episodes, subscribers === null ? '' : `${subscribers} 订阅`],
    };
  },
};

/**
 * The type parameter ties the looked-up function to the row it is given. Without it TypeScript
 * sees a union of functions and rejects the call.
 */
const lookOf = <Kind extends Row['kind']>(row: RowOf<Kind>) => LOOKS[row.kind](row);

type Props = {
  row: Row;
  view: ListView;
  onOpen: (row: Row) => void;
  /** Without it the row stays. */
  onRemoved?: (row: Row) => void;
};

/**
 * One row's full step in the list: the card takes 66 and the margin below it 8. The row style
 * subtracts that same 8, so change both together.
 */
export const ROW_HEIGHT = 74;
/** "讲义 - 知识大纲": where a title has too little room, it still says what was made. */
const MADE = /(?<=.) - .{2,10}$/;

/** A thing in the library, with a way to take it out where it can be. */
export function LibraryRow({ row, view, onOpen, onRemoved }: Props) {
  // What is left in lines are the lists recent and all, named exactly like the values of ListView,
  // so the view can index them directly.
  const { mark, badge, title, ...lines } = lookOf(row);
  // Dropping empty facts keeps stray separators out of the line and the spoken label: an empty
  // time beside "12 题" gives just "12 题".
  const facts = lines[view].filter(Boolean);
  const removal = onRemoved ? removalOf(row) : null;
  return (
    <View style={styles.row}>
      <Tap label={[title, badge, ...facts].join('，')} onPress={() => onOpen(row)} style={styles.main}>
        {mark}
        <View style={styles.words}>
          <View style={styles.first}>
            {view === 'all' ? <Text style={styles.badge}>{badge}</Text> : null}
            <CutTitle title={title} end={MADE.exec(title)?.[0] ?? ''} style={styles.title} />
          </View>
          <Text numberOfLines={1} style={styles.line}>
            {facts.join('  ·  ')}
          </Text>
        </View>
        {row.kind === 'course' && removal ? null : <Icon name="chevron-forward" size={18} color="#94a3b8" />}
      </Tap>
      {removal && onRemoved ? <RemoveButton {...removal} onRemoved={() => onRemoved(row)} /> : null}
    </View>
  );
}

const styles = StyleSheet.create({
  row: {
    height: ROW_HEIGHT - 8,
    marginBottom: 8,
    marginHorizontal: 16,
    flexDirection: 'row',
    alignItems: 'center',
    borderRadius: 12,
    backgroundColor: '#ffffff',
  },
  main: {
    flex: 1,
    height: '100%',
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    paddingHorizontal: 12,
  },
  words: { flex: 1 },
  first: { flexDirection: 'row', alignItems: 'center' },
  badge: {
    flexShrink: 0,
    marginRight: 6,
    borderWidth: 1,
    borderColor: '#cbd5e1',
    borderRadius: 4,
    paddingHorizontal: 4,
    fontSize: 10,
    lineHeight: 14,
    color: '#64748b',
  },
  title: { fontSize: 15, fontWeight: '500', color: '#0f172a' },
  line: { marginTop: 4, fontSize: 12, color: '#64748b' },
});
