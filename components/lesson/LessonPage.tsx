import { router } from 'expo-router';
import { useEffect, useEffectEvent } from 'react';
import { Loaded, Missing, Screen, WaitingCards } from '@/components/ui';
import {
  courseApi,
  getCourseNode,
  getCourseTimelineBatches,
  getNodeBankLinks,
  startLearningNode,
} from '@/lib/api/courses';
import { ApiError } from '@/lib/api/error';
import { reloadShown, useLoad } from '@/lib/load';
import { backTo, goBack } from '@/lib/navigation';
import { OpenLesson } from './OpenLesson';
import { ShareLesson } from './ShareLesson';

type Props = { id: number; courseId: number | null; courseTitle: string; source: string };

/** One place of a course: what it says, and what it gives to learn. */
export function LessonPage({ id, courseId: given, courseTitle, source }: Props) {
  const load = useLoad(getCourseNode, { node_id: id, source });
  const { data: node, error } = load;
  const courseId = node?.course_id || given;
  const course = useLoad(courseApi.getCourse, courseId && { course_id: courseId });
  const { data: bankLinks = [] } = useLoad(getNodeBankLinks.orThrow, { node_id: id });

  const isOpen = Boolean(node);
  const showStarted = useEffectEvent(load.reload);
  useEffect(() => {
    if (isOpen) startLearningNode.quietly({ node_id: id }).then((hasStarted) => hasStarted && showStarted());
  }, [id, isOpen]);

  // What is learnt here shows in the course's older updates, too, which a long list doesn't ask for again.
  useEffect(() => () => void reloadShown(getCourseTimelineBatches), []);

  const above = courseId
    ? { pathname: '/course/[id]' as const, params: { id: String(courseId) } }
    : undefined;
  const back = backTo(above);
  const refusal = error instanceof ApiError ? error.status : 0;
  return (
    <Screen
      title={courseTitle || '课程节点'}
      right={<ShareLesson node={node} courseId={courseId} course={course} />}
      onBack={back}
    >
      {refusal === 404 ? (
        <Missing title="节点不存在" onCtaPress={back ?? goBack} />
      ) : refusal === 403 ? (
        <Missing
          title="还不能学习这一节"
          description={error?.message}
          {...(above && { ctaLabel: '查看课程', onCtaPress: () => router.dismissTo(above) })}
        />
      ) : (
        <Loaded load={load} waiting={<WaitingCards heights={[120, 180, 120]} />}>
          {(node) => (
            <OpenLesson
              node={node}
              course={course.data}
              lesson={{ id, title: node.title, courseId, courseTitle, source, bankLinks }}
              onChanged={load.reload}
            />
          )}
        </Loaded>
      )}
    </Screen>
  );
}
