import { LessonPage } from '@/components/lesson/LessonPage';
import { Missing, Screen } from '@/components/ui';
import { useIdParam, useTextParam } from '@/lib/route-params';

export default function NodeDetailPage() {
  const id = useIdParam('id');
  const given = {
    courseId: useIdParam('courseId'),
    courseTitle: useTextParam('courseTitle'),
    source: useTextParam('source').trim(),
  };
  if (id) return <LessonPage key={id} id={id} {...given} />;
  return (
    <Screen title={given.courseTitle || '课程节点'}>
      <Missing title="节点不存在" />
    </Screen>
  );
}
