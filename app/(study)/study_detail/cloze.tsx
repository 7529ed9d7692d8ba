import { ClozePage } from '@/components/cloze/ClozePage';
import { Message } from '@/components/cloze/Message';
import { StudyDetailScaffold } from '@/components/study/StudyDetailScaffold';
import { useIdParam, useTextParam } from '@/lib/route-params';
import { STUDY_META } from '@/lib/study/kinds';
import { useLearner } from '@/lib/use-learner';

export default function ClozeStudyPage() {
  const learnerId = useLearner();
  const title = useTextParam('title') || STUDY_META.cloze.title;
  const contentId = useIdParam('contentId');
  const lesson = { nodeId: useIdParam('nodeId'), courseId: useIdParam('courseId') };
  if (!contentId)
    return (
      <StudyDetailScaffold {...STUDY_META.cloze} title={title}>
        <Message text="缺少内容参数" />
      </StudyDetailScaffold>
    );
  if (learnerId === undefined) return null;
  const source = { learnerId, contentId, ...lesson };
  return <ClozePage key={JSON.stringify(source)} source={source} title={title} />;
}
