import { addressOf } from '../files';
import type { Contents } from '../library/contents';
import type { ChapterDraft } from '../making/course';
import { gone } from '../route';
import { now, type Store, type User } from '../store';
import type { Course } from './records';

type Draft = Pick<Course, 'title'> & Partial<Omit<Course, 'id' | 'user_id'>>;

export type Courses = ReturnType<typeof openCourses>;

export function openCourses(store: Store, contents: Contents) {
  const { courses, courseNodes, nodeItems, together } = store;

  return {
    own(user: User, id: number) {
      const course = courses.get(id);
      return course?.user_id === user.id ? course : gone('课程不存在或已删除');
    },

    /** A course of chapters and lessons; each lesson has its text to read. */
    add: (user: User, draft: Draft, chapters: ChapterDraft[]) =>
      together(() => {
        const course = courses.add({
          description: '',
          category: '',
          difficulty: 'beginner',
          course_type: 'standard',
          status: 'published',
          is_public: false,
          layout: 'chapter',
          icon: '📘',
          source_file: null,
          source_file_name: null,
          source_type: 'manual',
          source_content_id: null,
          forked_from_id: null,
          created_at: now(),
          updated_at: now(),
          ...draft,
          user_id: user.id,
        });
        const addNode = (
          node_type: string,
          title: string,
          sort_order: number,
          parent_id: number | null,
          pages = null as ChapterDraft['lessons'][number]['pages'] | null,
        ) =>
          courseNodes.add({
            course_id: course.id,
            parent_id,
            sort_order,
            node_type,
            title,
            description: '',
            is_completed: false,
            pages,
          });
        for (const [place, { title, lessons }] of chapters.entries()) {
          const chapter = addNode('chapter', title, place, null);
          for (const [order, lesson] of lessons.entries()) {
            const node = addNode('lesson', lesson.title, order, chapter.id, lesson.pages);
            const content = contents.add(
              { user_id: user.id, folder_id: null },
              {
                title: lesson.title,
                content_format: 'markdown',
                source_type: 'ai_generate',
                node_id: node.id,
                text: lesson.text,
              },
            );
            nodeItems.add({
              node_id: node.id,
              content_id: content.id,
              title: lesson.title,
              item_type: 'text',
              sort_order: 0,
              progress_percent: 0,
              is_completed: false,
            });
          }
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

    listed(list: Course[], origin: string) {
      const course_id = list.map(({ id }) => id);
      const owners = store.users.where({ id: list.map(({ user_id }) => user_id) });
      const chapters = courseNodes.countBy('course_id', { course_id, parent_id: null });
      const nodes = courseNodes.countBy('course_id', { course_id });
      const completed = courseNodes.countBy('course_id', { course_id, is_completed: true });
      return list.map(({ source_file, ...course }) => {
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
    },
  };
}
