import { FlashcardStudyPage } from '@/components/flashcards/FlashcardStudyPage';
import { Screen, ThemedErrorBanner } from '@/components/ui';
import { useIdParam, useTextParam } from '@/lib/route-params';
import { STUDY_META } from '@/lib/study/kinds';
import { useLearner } from '@/lib/use-learner';

export default function FlashcardScreen() {
  const learnerId = useLearner();
  const title = useTextParam('title');
  const contentId = useIdParam('contentId');
  const lesson = {
    groupId: useIdParam('groupId'),
    nodeId: useIdParam('nodeId'),
    courseId: useIdParam('courseId'),
  };
  if (!contentId)
    return (
      <Screen title={title || STUDY_META.flashcard.title}>
        <ThemedErrorBanner message="缺少内容参数" />
      </Screen>
    );
  if (learnerId === undefined) return null;
  const source = { learnerId, contentId, ...lesson };
  return <FlashcardStudyPage key={JSON.stringify(source)} source={source} title={title} />;
}
