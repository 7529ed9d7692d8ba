/*
 * Shows which knowledge points the questions of a bank touch. The distribution is flattened into
 * chapters and summed by chapter; ChapterList then draws a card from the sums, a line from a
 * chapter's own points, and a footer for questions outside the groups. Sums are looked up by
 * chapter id, and a chapter without one still gets a card. Texts and tag plates in the list take
 * their colours from useOnChapter, while the footer sits in a Card of its own with themed text.
 */
import type { ComponentProps } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { useOnChapter } from '@/components/study/ChapterProgress';
import { Card, EmptyState, ThemedText } from '@/components/ui';
import type { KnowledgeDistribution, PointsOfQuestions } from '@/lib/api/question-banks';
import { chaptersOf, type PointsOfChapter, pointsByChapter } from '@/lib/question-bank/knowledge-points';
import { ChapterList } from './ChapterList';
import { PointTags } from './PointTags';

/** What the questions of a bank are about, chapter by chapter. */
export function PointsByChapter({ distribution }: { distribution: KnowledgeDistribution }) {
  const { ungrouped } = distribution;
  const chapters = chaptersOf(distribution);
  const sums = pointsByChapter(chapters);
  // Ungrouped questions without a marked point don't count here: with no sums and 5 such questions
  // the empty state still appears, and the footer that would mention them isn't drawn.
  if (!sums.size && !ungrouped.knowledge_points.length)
    return (
      <EmptyState
        icon="analytics-outline"
        title="暂无考点分布数据"
        description="题目关联考点后，此处将展示考点分布"
      />
    );
  return (
    <ChapterList
      chapters={chapters}
      card={({ id, title }) => <Summary title={title} {...sums.get(id)} />}
      line={(chapter) => <OwnPoints chapter={chapter} />}
      footer={<Ungrouped {...ungrouped} />}
    />
  );
}

/**
 * Gives an empty string for 0, so that it can be appended to a sentence without a check; 3 gives
 * （3 题未标注考点）.
 */
const unmarkedText = (count: number) => (count ? `（${count} 题未标注考点）` : '');

/**
 * Partial because the lookup by id may find nothing. Spreading undefined adds no props, and the
 * defaults in Summary then apply.
 */
type SummaryProps = { title: string } & Partial<
  NonNullable<ReturnType<ReturnType<typeof pointsByChapter>['get']>>
>;

/**
 * With neither points nor unmarked questions it says that there is no data. With 0 points and 4
 * unmarked questions it still gives the full sentence, and Plate draws nothing.
 */
function Summary({ title, points = [], covered = 0, unmarked = 0 }: SummaryProps) {
  return (
    <View style={styles.words}>
      <Heading title={title} count={`${points.length} 个考点`} />
      {points.length || unmarked ? (
        <>
          <Hint text={`共 ${points.length} 个考点，覆盖 ${covered} 道题${unmarkedText(unmarked)}`} />
          <Plate points={points} />
        </>
      ) : (
        <Hint text="暂无考点数据" />
      )}
    </View>
  );
}

function OwnPoints({ chapter }: { chapter: PointsOfChapter }) {
  // These are the numbers of the chapter itself, not the sums that Summary gets.
  const { title, question_count, knowledge_points, no_knowledge_point_count: unmarked } = chapter;
  return (
    <View style={styles.words}>
      <Heading small title={title} count={`${knowledge_points.length} 个考点 · ${question_count} 题`} />
      <Plate points={knowledge_points} most={10} />
      {unmarked ? <Hint text={`${unmarked} 题未标注考点`} /> : null}
    </View>
  );
}

/** Keeps the tags' colours apart from that of the card. */
function Plate(tags: ComponentProps<typeof PointTags>) {
  // The hook comes before the check for points, because hooks must run in the same order on every
  // render.
  const { plate } = useOnChapter();
  return tags.points.length ? (
    <View style={[styles.plate, { backgroundColor: plate }]}>
      <PointTags {...tags} />
    </View>
  ) : null;
}

function Heading({ title, count, small }: { title: string; count: string; small?: boolean }) {
  const { text } = useOnChapter();
  return (
    <View style={styles.heading}>
      <Text numberOfLines={1} style={[styles.title, small && styles.small, text]}>
        {title}
      </Text>
      <Hint text={count} />
    </View>
  );
}

function Hint({ text }: { text: string }) {
  const { hint } = useOnChapter();
  return <Text style={[styles.hint, hint]}>{text}</Text>;
}

function Ungrouped({ knowledge_points: points, no_knowledge_point_count: unmarked }: PointsOfQuestions) {
  // The footer is handed over in any case, so it decides by itself whether there is something to
  // show.
  if (!points.length && !unmarked) return null;
  return (
    <Card style={styles.ungrouped}>
      <ThemedText type="heading">未分组题目</ThemedText>
      <ThemedText type="hint">
        共 {points.length} 个考点{unmarkedText(unmarked)}
      </ThemedText>
      <PointTags points={points} />
    </Card>
  );
}

const styles = StyleSheet.create({
  words: { flex: 1, gap: 8 },
  heading: { flexDirection: 'row', alignItems: 'center', gap: 10 },
  title: { flex: 1, fontSize: 16, fontWeight: '700' },
  small: { fontSize: 14, fontWeight: '600' },
  hint: { fontSize: 12, lineHeight: 18 },
  plate: { borderRadius: 10, padding: 6 },
  ungrouped: { marginTop: 12, padding: 16, gap: 8 },
});
