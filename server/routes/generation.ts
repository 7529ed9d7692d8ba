import { nounOf, progressOf, taskTypeOf } from '@/lib/generation/task-types';
import type { Context } from '../context';
import { pathOf } from '../files';
import { kindsOf } from '../generation/kinds';
import type { Task } from '../generation/records';
import type { Work } from '../generation/tasks';
import type { Content } from '../library/records';
import { makeCourse } from '../making/course';
import { refuse, sliceOf } from '../route';
import type { User } from '../store';

type Body = Record<string, unknown>;

const shown = ({ id: _, user_id: __, ...task }: Task) => task;

export function generationRoutes(context: Context) {
  const { route, store, tasks, contents, courses } = context;
  const kinds = kindsOf(context);

  /** The words of a content, page by page: its own text, or what its file says. */
  async function pagesOf(content: Content) {
    const text = contents.textOf(content);
    return text ? [text] : contents.pagesOf(content);
  }

  /** The pages that the learner asked for, and the number of the first. */
  function chosen(pages: string[], { page_start, page_end }: Body) {
    const firstPage = Number(page_start) || 1;
    const lastPage = Number(page_end) || pages.length;
    if (!pages.join('').trim()) refuse(400, '没有从资料中读到文字，无法生成');
    if (firstPage > pages.length || lastPage > pages.length)
      refuse(400, `页码超出范围：这份资料共 ${pages.length} 页`);
    const range = pages.slice(firstPage - 1, lastPage);
    if (!range.join('').trim()) refuse(400, '所选页面没有文字，无法生成');
    return { pages: range, firstPage };
  }

  function start(task_type: keyof typeof kinds, user: User, body: Body) {
    const source = contents.own(user, Number(body.source_content_id));
    const title = String(body.title ?? '').trim() || `${source.title} - ${nounOf(taskTypeOf(task_type))}`;
    const work: Work = async (tell) => {
      await tell('正在读取资料...');
      const material = { source, title, ...chosen(await pagesOf(source), body) };
      await tell(progressOf(taskTypeOf(task_type)));
      const keep = kinds[task_type](material, body);
      await tell('正在整理结果...');
      return keep;
    };
    return tasks.start(user, { task_type, title, params: body }, work);
  }

  route('POST /study/generate/study-outline/async', ({ user, body }) => start('study_outline', user, body));
  route('POST /study/generate/section-summary/async', ({ user, body }) =>
    start('section_summary', user, body),
  );
  route('POST /study/generate/mindmap/async', ({ user, body }) => start('mindmap', user, body));
  route('POST /study/generate/flashcard/async', ({ user, body }) => start('flashcard', user, body));
  route('POST /study/generate/quiz/async', ({ user, body }) => start('quiz', user, body));

  route('POST /learning/course-workflow/create/async', ({ user, body }) => {
    const file = pathOf(String(body.source_file_url ?? ''));
    const source = file ? store.contents.first({ file, user_id: user.id, deleted_at: null }) : undefined;
    if (!source) refuse(404, '源文件不存在或无权访问');
    const title = String(body.title_hint ?? '').trim() || source.title;
    const started = Date.now();

    const work: Work = async (tell) => {
      await tell('正在提取文档文本...', { current_step: 'extract_text', current_progress: 10 });
      const { pages } = chosen(await pagesOf(source), {});
      await tell('正在识别文档结构...', {
        current_step: 'build_draft',
        current_progress: 40,
        steps_completed: ['extract_text'],
        runtime: { source_text_length: pages.join('').length },
      });
      const made = makeCourse(pages, {
        maxChapters: Number(body.max_chapters) || 40,
        maxLessons: Number(body.max_nodes_per_chapter) || 15,
      });
      const lessons = made.chapters.flatMap((chapter) => chapter.lessons);
      await tell('正在保存课程...', {
        current_step: 'save_course',
        current_progress: 80,
        steps_completed: ['extract_text', 'build_draft'],
        draft: {
          outline_source: made.source,
          outline_entries: made.entries,
          draft_node_count: lessons.length,
          lesson_node_count: lessons.length,
          section_node_count: made.chapters.length,
          outline_preview: made.chapters.map((chapter) => chapter.title),
        },
        enrich: { enabled: false },
      });
      return () => {
        const course = courses.add(
          user,
          {
            title,
            source_type: source.source_type,
            source_file: source.file,
            source_file_name: String(body.source_file_name ?? source.title),
            source_content_id: source.id,
          },
          made.chapters,
        );
        return {
          content_id: course.id,
          item_count: lessons.length,
          debug: {
            current_step: 'done',
            current_progress: 100,
            steps_completed: ['extract_text', 'build_draft', 'save_course'],
            output: {
              course_id: course.id,
              course_title: title,
              saved_node_count: lessons.length,
              elapsed_ms: Date.now() - started,
            },
          },
        };
      };
    };
    return tasks.start(user, { task_type: 'course', title, params: body }, work);
  });

  route.open('GET /study/generate/tasks', ({ user, query }) => {
    if (!user) return { tasks: [] };
    const status = query.status ? (String(query.status).split(',') as Task['status'][]) : undefined;
    const task_type = query.task_type ? String(query.task_type) : undefined;
    const slice = { newest: true, ...sliceOf(query) };
    return { tasks: store.tasks.where({ user_id: user.id, task_type, status }, slice).map(shown) };
  });
  route('GET /study/generate/tasks/{task}', ({ user, params }) => shown(tasks.own(user, params.task)));
  route('POST /study/generate/tasks/{task}/cancel', ({ user, params }) => tasks.cancel(user, params.task));
}
