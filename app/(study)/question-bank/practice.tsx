import { Redirect, type UnknownOutputParams, useLocalSearchParams } from 'expo-router';
import { StyleSheet, View } from 'react-native';
import { QuestionBankPracticeContent } from '@/components/practice/QuestionBankPracticeContent';
import { CardSkeleton, EmptyState, ErrorBanner, Loaded, Missing, Screen } from '@/components/ui';
import { markNodeItemCompleted } from '@/lib/api/courses';
import { studyItemApi } from '@/lib/api/study-items';
import { isWithdrawn, useLoad } from '@/lib/load';
import { bankAt, goBack, HOME, lessonAt, paperAt } from '@/lib/navigation';
import type { PracticeInput } from '@/lib/practice/filters';
import { idOf, textOf } from '@/lib/route-params';
import { useLearner } from '@/lib/use-learner';

export default function QuestionBankPracticePage() {
  const params = useLocalSearchParams<UnknownOutputParams>();
  const learner = useLearner();
  const bankId = idOf(params.id);
  const contentId = idOf(params.contentId);
  if (!bankId) return contentId ? <QuizContent contentId={contentId} /> : <WithoutBank />;
  // Until it is known who practises, nothing can be resumed.
  if (learner === undefined) return null;

  const input: PracticeInput = {
    bankId,
    selectedGroupId: idOf(params.groupId) ?? 0,
    targetItemId: idOf(params.itemId),
    filterMode: textOf(params.filter),
    randomCount: idOf(params.randomCount) ?? 30,
    questionType: textOf(params.questionType),
    questionTypeLabel: textOf(params.questionTypeLabel),
    examPaperId: textOf(params.filter) === 'exam' ? idOf(params.paperId) : null,
    startsAnew: textOf(params.anew) === '1',
  };
  const nodeItem = idOf(params.nodeItemId);
  return (
    <QuestionBankPracticeContent
      key={JSON.stringify([learner, input])}
      input={input}
      userId={learner ?? undefined}
      origin={lessonAt(idOf(params.nodeId)) ?? paperAt(input.examPaperId) ?? bankAt(bankId) ?? HOME}
      onCompleted={() => {
        if (nodeItem) markNodeItemCompleted.quietly({ item_id: nodeItem });
      }}
    />
  );
}

/** Finds the bank that holds the questions of a generated quiz, and goes on there. */
function QuizContent({ contentId }: { contentId: number }) {
  const params = useLocalSearchParams<UnknownOutputParams>();
  const node_id = idOf(params.nodeId) ?? undefined;
  const routing = useLoad(studyItemApi.getQuizRoutingMeta, { content_id: contentId, node_id });
  if (routing.data?.bank_id) {
    const { bank_id, group_id } = routing.data;
    const { itemId, filter, nodeId, courseId, title, nodeItemId } = params;
    const kept = { itemId, filter, nodeId, courseId, title, nodeItemId, contentId: String(contentId) };
    const groupId = group_id ? String(group_id) : '';
    return (
      <Redirect
        href={{ pathname: '/question-bank/practice', params: { ...kept, id: String(bank_id), groupId } }}
      />
    );
  }
  const waiting = (
    <View style={styles.waiting}>
      <CardSkeleton height={140} />
      <CardSkeleton height={200} />
    </View>
  );
  return (
    <Screen title="练习">
      <Loaded
        load={routing}
        waiting={waiting}
        failed={(message) => <Missing title={isWithdrawn(routing.error) ? message : '无法解析题库信息'} />}
      >
        {() => <NothingHere message="该内容未关联题库，无法进入题库练习" />}
      </Loaded>
    </Screen>
  );
}

const WithoutBank = () => (
  <Screen title="练习">
    <NothingHere />
  </Screen>
);

const NothingHere = ({ message }: { message?: string }) => (
  <View style={styles.missing}>
    <ErrorBanner message={message} />
    <EmptyState
      icon="alert-circle-outline"
      title={message ?? '缺少题库或内容参数'}
      description={message ? undefined : '请从题库列表或学习内容入口进入'}
      ctaLabel="返回"
      onCtaPress={goBack}
    />
  </View>
);

const styles = StyleSheet.create({
  waiting: { gap: 12, padding: 14 },
  missing: { paddingTop: 16 },
});
