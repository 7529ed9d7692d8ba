/*
 * Shares a lesson as a poster with a mini program code, unless its course is hidden and the person
 * pressing is its creator. In that case they are asked first, and a yes opens the course settings
 * instead of the poster. Sharing doesn't go on by itself afterwards: changes made there are merged
 * into the loaded course, and the next press judges by them.
 */
import { useState } from 'react';
import { CourseSettings } from '@/components/course/CourseSettings';
import { IconButton } from '@/components/ui';
import type { Course, CourseNode } from '@/lib/api/courses';
import { relationTo } from '@/lib/courses/relation';
import { stepsOf } from '@/lib/lesson/steps';
import { type ChangeableLoad, isAwaited } from '@/lib/load';
import { usePerson } from '@/lib/person';
import { shareWithMiniprogramQr, wantsItPublic } from '@/lib/share-poster/share';
import { useBusy } from '@/lib/use-busy';

type Props = { node: CourseNode | undefined; courseId: number | null; course: ChangeableLoad<Course> };

/** Hands a lesson on. Friends open it only where its course is public, which its maker is asked about first. */
export function ShareLesson({ node, courseId, course }: Props) {
  const person = usePerson();
  const [isPublishing, publish] = useState(false);
  const { busy, run } = useBusy(
    async (shared: CourseNode) => {
      const { data } = course;
      // Needs an explicit false: a course that hasn't loaded, or says nothing of being public, is
      // shared straight away. So is a hidden course when someone other than its creator shares.
      const isHidden = data?.is_public === false && relationTo(data, person?.id).isCreator;
      if (!isHidden) return shareLesson(shared, courseId);
      if (await wantsItPublic('课程')) publish(true);
    },
    { failed: '分享失败' },
  );
  return (
    <>
      <IconButton
        icon="share-outline"
        label="分享节点"
        disabled={!node || (courseId !== null && isAwaited(course))}
        busy={busy}
        onPress={() => node && run(node)}
      />
      {isPublishing && course.data ? (
        <CourseSettings
          course={course.data}
          onChange={(changed) => course.change((before) => ({ ...before, ...changed }))}
          onClose={() => publish(false)}
        />
      ) : null}
    </>
  );
}

/**
 * A `courseId` of null leaves out `extra`, and empty descriptions become undefined. Three steps
 * give the line '3 个内容' and a list of them, one step gives just the line, and none gives neither.
 */
function shareLesson(node: CourseNode, courseId: number | null) {
  const steps = stepsOf(node);
  return shareWithMiniprogramQr({
    kind: 'node',
    targetId: node.id,
    extra: courseId ? { courseId } : undefined,
    sourceTag: 'app-share-node',
    title: node.title || '小节',
    description: node.description || undefined,
    meta: steps.length ? `${steps.length} 个内容` : undefined,
    // One alone is called like its lesson.
    items: steps.length > 1 ? steps : undefined,
  });
}
