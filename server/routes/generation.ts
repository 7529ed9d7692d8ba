import type { QaExplainHistoryItem, QaExplainRequest } from '@/lib/api/generation';
import { nounOf, progressOf, taskTypeOf } from '@/lib/generation/task-types';
import { stripHtmlForPreview } from '@/lib/practice/preview-text';
import { firstCharacters } from '@/lib/text';
import type { Context } from '../context';
import { pathOf } from '../files';
import { kindsOf } from '../generation/kinds';
import type { Task } from '../generation/records';
import type { Work } from '../generation/tasks';
import type { Content } from '../library/records';
import { refuse, sliceOf } from '../route';
import type { User } from '../store';

type Body = Record<string, unknown>;

const shown = ({ id: _, user_id: __, ...task }: Task) => task;

export function generationRoutes(context: Context) {
  explanationRoutes(context);
  const { route, store, tasks, contents, courses, helpers } = context;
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
      const keep = await kinds[task_type](material, body);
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
      const made = await helpers.ask(user.id, 'makeCourse', pages, {
        maxChapters: Math.min(Number(body.max_chapters) || 40, 100),
        maxLessons: Math.min(Number(body.max_nodes_per_chapter) || 15, 50),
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

/** Questions that learners had explained, each in a content of its own. */
function explanationRoutes({ route, store, tasks, contents, helpers }: Context) {
  const task_type = 'qa_explain';

  route('POST /study/generate/qa-explain/async', ({ user, body }) => {
    const asked = body as QaExplainRequest;
    if (!asked.question_bank_context && !asked.context_text?.trim() && !asked.image_urls?.length)
      refuse(400, '请输入题目文字或添加题目截图');
    const title = asked.title?.trim() || 'AI 答疑笔记';
    return tasks.start(user, { task_type, title, params: body }, async (tell) => {
      await tell('正在读题...');
      const text = await helpers.ask(user.id, 'makeExplanation', asked);
      await tell('正在写讲解...');
      return () => {
        const made = { title, content_format: task_type, source_type: 'ai_generate', text };
        return { content_id: contents.add({ user_id: user.id, folder_id: null }, made).id, item_count: 1 };
      };
    });
  });

  /** The newest first; the number of its task leads on from each. */
  function explained(user: User) {
    const made = store.tasks.where({ user_id: user.id, task_type, status: 'completed' }, { newest: true });
    const kept = store.contents.where({
      id: made.flatMap((task) => task.content_id ?? []),
      deleted_at: null,
    });
    const notes = new Map(kept.map((content) => [content.id, content]));
    return made.flatMap(({ id, content_id, params }) => {
      const note = notes.get(content_id ?? 0);
      return note ? [{ id, asked: params as QaExplainRequest, note }] : [];
    });
  }
  route('GET /study/generate/qa-explain/by-question-item/{item_id}', ({ user, params }) => ({
    items: explained(user)
      .filter(({ asked }) => asked.question_bank_context?.item_id === params.item_id)
      .map(({ note }) => ({ content_id: note.id, title: note.title, updated_at: note.created_at })),
  }));
  route('GET /study/generate/qa-explain/history', ({ user, query }) => {
    const { limit } = sliceOf(query, 20);
    const folder_id = Number(query.folder_id) || undefined;
    const before = Number(query.cursor) || Number.POSITIVE_INFINITY;
    const wanted = String(query.q ?? '').trim();
    const found = explained(user).filter(
      ({ id, asked, note }) =>
        id < before &&
        (!query.source || asked.source === query.source) &&
        (!folder_id || note.folder_id === folder_id) &&
        [note.title, asked.context_text, asked.question_bank_context?.question, asked.user_question].some(
          (text) => text?.includes(wanted),
        ),
    );
    const page = found.slice(0, limit);
    const preview = (text?: string) => firstCharacters(stripHtmlForPreview(text), 120);
    const items = page.map(
      ({ asked, note }): QaExplainHistoryItem => ({
        content_id: note.id,
        title: note.title,
        source_label: asked.source === 'question_bank' ? '题库' : 'AI 创作',
        question_stem_preview: preview(asked.question_bank_context?.question),
        context_text_preview: preview(asked.context_text),
        question_category_label: asked.question_bank_context?.category_label,
        user_question_preview: preview(asked.user_question),
        updated_at: note.created_at,
      }),
    );
    return { items, next_cursor: found.length > limit ? String(page.at(-1)?.id) : null };
  });
}
