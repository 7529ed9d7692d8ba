import { Button } from '@/components/ui';
import { type Course, type CourseNode, finishLearningNode } from '@/lib/api/courses';
import { isLesson } from '@/lib/courses/outline';
import { relationTo } from '@/lib/courses/relation';
import { isDone } from '@/lib/courses/statuses';
import { usePerson } from '@/lib/person';
import { useBusy } from '@/lib/use-busy';

type Props = { node: CourseNode; course: Course | undefined; onChanged: () => Promise<unknown> };

/** Only its learner knows when they are done with a lesson that is studied elsewhere, as a video. */
export function FinishButton({ node, course, onChanged }: Props) {
  const viewer = usePerson();
  const { busy, run } = useBusy(
    async () => {
      await finishLearningNode({ node_id: node.id });
      await onChanged();
    },
    { failed: '保存失败' },
  );
  if (!course || !relationTo(course, viewer?.id).isOwner || !isLesson(node) || isDone(node)) return null;
  return (
    <Button kind="soft" icon="checkmark-circle-outline" title="标记为已学完" busy={busy} onPress={run} />
  );
}
