import { router } from 'expo-router';
import { type Course, courseApi } from '@/lib/api/courses';
import { discoverFeed } from '@/lib/discover/feed';
import { forgetLoaded, reloadShown } from '@/lib/load';
import { signedInFirst } from '@/lib/sign-in/signed-in-first';

type Navigation = { isFocused: () => boolean };

/** Puts the learner's own copy in place of the page, unless they have gone on meanwhile. */
export async function joinCourse({ id }: Course, navigation: Navigation) {
  if (!(await signedInFirst('请先登录', '登录后可加入学习，进度会一直保留'))) return;
  const copy = (await courseApi.forkCourse.orThrow({ course_id: id }))?.course;
  if (!copy) throw new Error('请稍后重试');
  // There is no need any more to discover it.
  reloadShown(discoverFeed);
  if (navigation.isFocused()) router.replace({ pathname: '/course/[id]', params: { id: copy.id } });
}

/** What is asked before a learner leaves their copy. */
export const leaving = ({ title }: Pick<Course, 'title'>) => ({
  title: '退出学习',
  message: `确定退出「${title}」？\n你的学习副本与该课程下的进度将被移除，原作者的课程不受影响。`,
  yes: '退出',
});

/** Deletes a course, or leaves the one that this is a copy of. */
export async function removeCourse({ id, forked_from_id }: Pick<Course, 'id' | 'forked_from_id'>) {
  await courseApi.deleteCourse.orThrow({ course_id: id });
  // It would still lead to the copy.
  if (forked_from_id) forgetLoaded(courseApi.getCourse, { course_id: Number(forked_from_id) });
}
