import { router } from 'expo-router';
import { type Course, courseApi } from '@/lib/api/courses';
import { confirm } from '@/lib/platform/dialog';
import { signedInFirst } from '@/lib/sign-in/signed-in-first';

type Navigation = { isFocused: () => boolean };

/** Puts the learner's own copy in place of the page, unless they have gone on meanwhile. */
export async function joinCourse({ id }: Course, navigation: Navigation) {
  if (!(await signedInFirst('请先登录', '登录后可加入学习，进度会一直保留'))) return;
  const { course: copy } = await courseApi.forkCourse.orThrow({ course_id: id });
  if (navigation.isFocused()) router.replace({ pathname: '/course/[id]', params: { id: copy.id } });
}

/** Answers whether the learner has left. */
export async function leaveCopy({ id, title }: Course) {
  const loss = '你的学习副本与该课程下的进度将被移除，原作者的课程不受影响。';
  const isSure = await confirm('退出学习', `确定退出「${title}」？\n${loss}`, {
    yes: '退出',
    destructive: true,
  });
  if (isSure) await courseApi.deleteCourse.orThrow({ course_id: id });
  return isSure;
}
