import { Redirect } from 'expo-router';
import { ScrollView, StyleSheet, View } from 'react-native';
import { ChapterRow } from '@/components/flashcards/ChapterRow';
import { Card, Loaded, Screen, ThemedErrorBanner, ThemedText, WaitingCards } from '@/components/ui';
import { studyItemApi } from '@/lib/api/study-items';
import { studyRecordApi } from '@/lib/api/study-records';
import { beside, useLoad } from '@/lib/load';
import { backTo, lessonAt, openPath } from '@/lib/navigation';
import { usePerson } from '@/lib/person';
import { useIdParam, useTextParam } from '@/lib/route-params';
import { waitingCards } from '@/lib/study/kept-reports';
import { STUDY_META } from '@/lib/study/kinds';
import { useThemeColor } from '@/lib/theme/use-theme';

export default function FlashcardChaptersScreen() {
  const contentId = useIdParam('contentId');
  const nodeId = useIdParam('nodeId');
  const courseId = useIdParam('courseId');
  const given = useTextParam('title') || STUDY_META.flashcard.title;
  const color = useThemeColor({ light: '#f4faff', dark: '#0f172a' }, 'background');
  const deck = useLoad(
    studyItemApi.getFlashcards,
    contentId && { content_id: contentId, node_id: nodeId ?? undefined },
    { once: true },
  );
  const progress = useLoad(studyRecordApi.getFlashcardGroupProgress, contentId && { content_id: contentId });
  const learnerId = usePerson()?.id ?? null;
  const waiting = useLoad(waitingCards, learnerId && contentId && { learnerId, contentId });
  const load = beside(deck, progress);
  const title = deck.data?.content.title || given;
  const { groups = [], total_count = 0 } = deck.data ?? {};

  const studyOf = (groupId?: number) => ({
    contentId: String(contentId),
    title,
    nodeId: String(nodeId ?? ''),
    courseId: String(courseId ?? ''),
    groupId: String(groupId ?? ''),
  });
  // With nothing to choose from, going back leads past this page.
  if (deck.data && groups.length < 2)
    return <Redirect href={{ pathname: '/anki/flashcard', params: studyOf(groups[0]?.id) }} />;

  const cardCount = groups.reduce((sum, { card_count }) => sum + card_count, 0) || total_count;
  const progressOf = (id: number) => progress.data?.findLast(({ group_id }) => group_id === id);
  return (
    <Screen title={title} color={color} onBack={backTo(lessonAt(nodeId))}>
      {contentId ? (
        <Loaded whole load={load} waiting={<WaitingCards heights={[80, 120, 120, 120]} />}>
          {() => (
            <ScrollView contentContainerStyle={styles.page}>
              <Card style={styles.head}>
                <ThemedText type="heading">选择章节开始闪卡学习</ThemedText>
                <ThemedText type="hint">
                  共 {groups.length} 个分组 · {cardCount} 张卡片
                  {waiting.data ? ` · ${waiting.data} 张的作答待同步` : ''}
                </ThemedText>
              </Card>
              {groups.map((group, place) => (
                <ChapterRow
                  key={group.id}
                  group={group}
                  place={place}
                  progress={progressOf(group.id)}
                  onPress={() => openPath('/anki/flashcard', studyOf(group.id))}
                />
              ))}
            </ScrollView>
          )}
        </Loaded>
      ) : (
        <View style={styles.missing}>
          <ThemedErrorBanner message="缺少内容参数" />
        </View>
      )}
    </Screen>
  );
}

const styles = StyleSheet.create({
  page: { gap: 12, padding: 16 },
  missing: { paddingTop: 16 },
  head: { gap: 4, padding: 16 },
});
