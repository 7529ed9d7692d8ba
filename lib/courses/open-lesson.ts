import type { Course, CourseNode } from '@/lib/api/courses';
import { openPath } from '@/lib/navigation';
import { alert } from '@/lib/platform/dialog';

export const openLesson = (course: Pick<Course, 'id' | 'title'>, { id }: Pick<CourseNode, 'id'>) =>
  openPath('/course/node/[id]', { id, courseId: course.id, courseTitle: course.title || '课程详情' });

/** What a lesson answers that is closed to whoever hasn't joined. */
export const tellLocked = () => alert('提示', '加入课程后即可学习这一节');
