import { IconButton } from '@/components/ui';
import type { CourseNode } from '@/lib/api/courses';
import { stepsOf } from '@/lib/lesson/steps';
import { shareWithMiniprogramQr } from '@/lib/share-poster/share';
import { useBusy } from '@/lib/use-busy';

type Props = { node: CourseNode | undefined; courseId: number | null };

export function ShareLesson({ node, courseId }: Props) {
  const { busy, run } = useBusy((shared: CourseNode) => shareLesson(shared, courseId), {
    failed: '分享失败',
  });
  return (
    <IconButton
      icon="share-outline"
      label="分享节点"
      disabled={!node}
      busy={busy}
      onPress={() => node && run(node)}
    />
  );
}

function shareLesson(node: CourseNode, courseId: number | null) {
  const count = stepsOf(node).length;
  return shareWithMiniprogramQr({
    kind: 'node',
    targetId: node.id,
    extra: courseId ? { courseId } : undefined,
    sourceTag: 'app-share-node',
    title: node.title || '小节',
    description: node.description || undefined,
    meta: count ? `${count} 个内容` : undefined,
  });
}
