import { CoursePage } from '@/components/course/CoursePage';
import { Screen, ThemedErrorBanner } from '@/components/ui';
import { useIdParam } from '@/lib/route-params';

export default function CourseDetailPage() {
  const id = useIdParam('id');
  if (id) return <CoursePage key={id} id={id} />;
  return (
    <Screen title="课程详情">
      <ThemedErrorBanner message="无效的课程 ID" />
    </Screen>
  );
}
