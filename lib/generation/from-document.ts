import { type CourseSource, courseApi } from '@/lib/api/courses';
import type { ContentItem } from '@/lib/api/library';
import { actionFor } from './actions';
import { generate } from './generate';
import type { GenerateOptions } from './options';
import { startTask } from './start-task';

/** What can be made of a whole document, as its buttons. */
export const AI_GRID_ACTIONS = [
  [
    actionFor('course'),
    actionFor('study_outline'),
    actionFor('section_summary', { label: '内容摘要', glyph: 'reader-outline' }),
  ],
  [actionFor('mindmap'), actionFor('flashcard'), actionFor('quiz')],
];
type Action = (typeof AI_GRID_ACTIONS)[number][number];

/** Has something made of a document, and answers the task's id. */
export async function startFromDocument(
  content: ContentItem,
  pageTitle: string,
  { kind, look }: Action,
  options: GenerateOptions,
) {
  const name = options.title.trim() || content.title || pageTitle;
  if (kind === 'course')
    return startCourse(content, name, {
      source_file_name: content.title || name,
      max_chapters: 40,
      max_nodes_per_chapter: 15,
    });
  const { id: source_content_id, folder_id } = content;
  const noun = kind === 'section_summary' ? look.label : undefined;
  return generate(kind, { name, noun, source_content_id, folder_id: folder_id ?? undefined }, options);
}

/** Has a course built on a document, and answers the task's id. */
export const startCourse = (content: ContentItem, name: string, more: Partial<CourseSource> = {}) =>
  startTask({ task_type: 'course', title: name, begin: () => beginCourse(content, name, more) });

async function beginCourse(
  { file_url, original_filename, title }: ContentItem,
  title_hint: string,
  more: Partial<CourseSource>,
) {
  if (!file_url) throw new Error('该资料暂无源文件，无法生成课程');
  return courseApi.createCourseViaWorkflowAsync({
    source_file_url: file_url,
    source_file_name: original_filename || title || title_hint,
    title_hint,
    session_id: `ai_course_${Date.now()}`,
    enrich_content: false,
    ...more,
  });
}
