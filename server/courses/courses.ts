import type { Course as CourseItem } from '@/lib/api/courses';
import { addressOf } from '../files';
import type { Contents } from '../library/contents';
import type { ChapterDraft } from '../making/course';
import { gone } from '../refusal';
import type { Shown } from '../shown';
import type { Store, User } from '../store';
import type { Course, CourseNode } from './records';

type Draft = Pick<Course, 'title'> & Partial<Omit<Course, 'id' | 'user_id'>>;

export type Courses = ReturnType<typeof openCourses>;

export function openCourses(store: Store, contents: Contents) {
  const { courses, courseNodes, nodeItems, together } = store;

  function listed(list: Course[], origin: string): Shown<CourseItem>[] {
    const course_id = list.map(({ id }) => id);
    const owners = store.users.where({ id: list.map(({ user_id }) => user_id) });
    const chapters = courseNodes.countBy('course_id', { course_id, parent_id: null });
    const nodes = courseNodes.countBy('course_id', { course_id });
    const completed = courseNodes.countBy('course_id', { course_id, is_completed: true });
    return list.map(({ source_file, ...course }): Shown<CourseItem> => {
      const owner = owners.find(({ id }) => id === course.user_id);
      const chapterCount = chapters.get(course.id) ?? 0;
      const lessonCount = (nodes.get(course.id) ?? 0) - chapterCount;
      return {
        ...course,
        source_file_url: addressOf(origin, source_file),
        author_user_id: course.user_id,
        author_name: owner?.nickname ?? '',
        author_avatar: addressOf(origin, owner?.avatar_url),
        node_count: lessonCount,
        path_structure_count: chapterCount,
        lesson_unit_count: lessonCount,
        learner_count: 1,
        viewer_relationship: 'owner',
        user_progress: { total_nodes: lessonCount, completed_nodes: completed.get(course.id) ?? 0 },
      };
    });
  }

  /** A lesson below its chapter, with its text to read. */
  function addLesson(
    { id: parent_id, course_id }: CourseNode,
    lesson: Pick<CourseNode, 'title' | 'pages' | 'sort_order'>,
    text: string,
  ) {
    const { title } = lesson;
    const { id: node_id } = courseNodes.add({ ...lesson, course_id, parent_id, node_type: 'lesson' });
    const { user_id = 0 } = courses.get(course_id) ?? {};
    const content = contents.add(
      { user_id, folder_id: null },
      { title, content_format: 'markdown', source_type: 'ai_generate', node_id, text },
    );
    nodeItems.add({ node_id, content_id: content.id, title, item_type: 'text' });
  }

  return {
    own(user: User, id: number) {
      const course = courses.get(id);
      return course?.user_id === user.id ? course : gone('课程不存在或已删除');
    },

    /** A course of chapters and lessons; each lesson has its text to read. */
    add: (user: User, draft: Draft, chapters: ChapterDraft[]) =>
      together(() => {
        const course = courses.add({ ...draft, user_id: user.id });
        const { id: course_id } = course;
        for (const [sort_order, { title, lessons }] of chapters.entries()) {
          const chapter = courseNodes.add({ course_id, sort_order, node_type: 'chapter', title });
          for (const [place, { title, pages, text }] of lessons.entries())
            addLesson(chapter, { title, pages, sort_order: place }, text);
        }
        return course;
      }),

    /** Notes how far the learner is with an item; what was done stays done. */
    study: (user: User, item_id: number, progress_percent: number, isDone: boolean) =>
      together(() => {
        const item = nodeItems.get(item_id) ?? gone('学习内容不存在或已删除');
        const { course_id = 0 } = courseNodes.get(item.node_id) ?? {};
        if (courses.get(course_id)?.user_id !== user.id) gone('学习内容不存在或已删除');
        nodeItems.change(item_id, {
          progress_percent: Math.max(item.progress_percent, progress_percent),
          is_completed: item.is_completed || isDone,
        });
        const is_completed = !nodeItems.count({ node_id: item.node_id, is_completed: false });
        courseNodes.change(item.node_id, { is_completed });
      }),

    remove: ({ id: course_id }: Course) =>
      together(() => {
        const node_id = courseNodes.where({ course_id }).map(({ id }) => id);
        for (const lesson of store.contents.where({ node_id })) contents.remove(lesson);
        nodeItems.removeWhere({ node_id });
        courseNodes.removeWhere({ course_id });
        courses.remove(course_id);
      }),

    listed,
    shown: (course: Course, origin: string) => listed([course], origin)[0] as Shown<CourseItem>,
  };
}
