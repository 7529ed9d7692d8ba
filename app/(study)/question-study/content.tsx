import { ScrollView, StyleSheet, View } from 'react-native';
import { NeighborBar } from '@/components/lesson/NeighborBar';
import { QuestionCard } from '@/components/lesson/QuestionCard';
import { EmptyState, Loaded, Pill, Screen, ThemedErrorBanner, ThemedText } from '@/components/ui';
import { studyApi } from '@/lib/api/study';
import { useNeighbors } from '@/lib/lesson/use-neighbors';
import { FORMATS } from '@/lib/library/formats';
import { useLoad } from '@/lib/load';
import { backTo, lessonAt } from '@/lib/navigation';
import { useIdParam, useTextParam } from '@/lib/route-params';
import { parseQuestionStudyContent } from '@/lib/study/question-study';

export default function QuestionStudyContentPage() {
  const contentId = useIdParam('contentId');
  const lessonId = useIdParam('nodeId');
  const given = useTextParam('title') || FORMATS.question_study.title;
  const load = useLoad(studyApi.getContent, contentId && { content_id: contentId, node_id: lessonId });
  const title = load.data?.title || given;
  const neighbors = useNeighbors(lessonId, contentId);
  return (
    <Screen
      title={title}
      onBack={backTo(lessonAt(lessonId))}
      foot={load.data && neighbors ? <NeighborBar {...neighbors} /> : undefined}
    >
      {contentId ? (
        <Loaded whole load={load}>
          {({ text_content }) => <Questions title={title} text={text_content} />}
        </Loaded>
      ) : (
        <ThemedErrorBanner message="缺少内容参数" />
      )}
    </Screen>
  );
}

function Questions({ title, text }: { title: string; text: string | null | undefined }) {
  const questions = parseQuestionStudyContent(text);
  return (
    <ScrollView contentContainerStyle={styles.page}>
      <ThemedText type="title">{title}</ThemedText>
      <View style={styles.facts}>
        <Pill label="核心问题导览" color="#15803d" fill="#f0fdf4" />
        {questions.length ? <ThemedText type="hint">{questions.length} 个问题</ThemedText> : null}
      </View>
      {questions.length ? (
        questions.map((item, place) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: a question is known by its number.
          <QuestionCard key={place} item={item} number={place + 1} />
        ))
      ) : (
        <EmptyState icon="help-buoy-outline" title="暂无可显示的问题列表" />
      )}
    </ScrollView>
  );
}

const styles = StyleSheet.create({
  page: { gap: 12, padding: 16 },
  facts: { flexDirection: 'row', alignItems: 'center', gap: 8, marginBottom: 4 },
});
