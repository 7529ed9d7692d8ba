/*
 * Lists the chapters of a bank with the learner's progress. The tree is flattened, the progress
 * rows are indexed by group id, and rolledUp combines both into the numbers that cards and lines
 * show. Chapters appear even when there is no progress; then a banner offers to reload it and the
 * counts leave out the answered part. Opening a chapter leads to practice with the ids of bank and
 * group.
 */
import type { ReactElement } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { ChapterProgress, useOnChapter } from '@/components/study/ChapterProgress';
import { NOTHING_YET, ThemedErrorBanner } from '@/components/ui';
import type { GroupProgress, QuestionBankGroup } from '@/lib/api/question-banks';
import type { Load } from '@/lib/load';
import { openPath } from '@/lib/navigation';
import { flattenGroups, rolledUp } from '@/lib/question-bank/chapter-tree';
import { ChapterList } from './ChapterList';

type Props = {
  bankId: number;
  tree: QuestionBankGroup[];
  progress: Load<GroupProgress[]>;
  header?: ReactElement;
};

/** The chapters of a bank with what the learner has answered of them, each leading to its questions. */
export function PractisedChapters({ bankId, tree, progress, header }: Props) {
  const { text, hint } = useOnChapter();
  const chapters = flattenGroups(tree);
  // Without data this is an empty map, so the sums below work out to 0 instead of failing.
  const own = new Map(progress.data?.map((row) => [row.group_id, row]));
  // A chapter without a progress row starts from 0 answered and 0 correct. Two entries merge field
  // by field: 3 answered with 2 correct and 4 with 1 make 7 with 3.
  const done = rolledUp(
    chapters,
    ({ id }) => ({ answered: own.get(id)?.answered_count ?? 0, correct: own.get(id)?.correct_count ?? 0 }),
    (one, other) => ({
      answered: one.answered + other.answered,
      correct: one.correct + other.correct,
    }),
  );
  const doneOf = ({ id }: QuestionBankGroup) => done.get(id) ?? { answered: 0, correct: 0 };
  // What isn't known is no 0.
  const countOf = (chapter: QuestionBankGroup) =>
    `${progress.data ? `${doneOf(chapter).answered}/` : ''}${chapter.question_count} 题`;
  return (
    <ChapterList
      chapters={chapters}
      header={
        <>
          {header}
          {progress.data ? null : (
            <View style={styles.notice}>
              <ThemedErrorBanner message="练习进度加载失败" onRetry={progress.reload} />
            </View>
          )}
        </>
      }
      onOpen={({ id }) => openPath('/question-bank/practice', { id: String(bankId), groupId: String(id) })}
      card={(chapter) => {
        // A chapter with 0 questions passes 0 on as its share, which avoids dividing by zero; 5
        // answered of 20 give 0.25.
        const { answered, correct } = doneOf(chapter);
        return (
          <ChapterProgress
            title={chapter.title}
            count={countOf(chapter)}
            share={chapter.question_count && answered / chapter.question_count}
            note={progress.data ? `掌握程度（正确数 ${correct} / 做题数 ${answered}）` : NOTHING_YET}
          />
        );
      }}
      line={(chapter) => (
        <>
          <Text numberOfLines={1} style={[styles.title, text]}>
            {chapter.title}
          </Text>
          <Text style={[styles.count, hint]}>{countOf(chapter)}</Text>
        </>
      )}
    />
  );
}

const styles = StyleSheet.create({
  // The banner keeps a distance of its own from the edges.
  notice: { marginTop: 12, marginHorizontal: -16, marginBottom: -8 },
  title: { flex: 1, fontSize: 14 },
  count: { fontSize: 13 },
});
