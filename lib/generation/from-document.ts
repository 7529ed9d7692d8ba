import { courseApi } from '@/lib/api/courses';
import type { ContentItem } from '@/lib/api/library';
import { studyApi } from '@/lib/api/study';
import type { IconName } from '@/lib/theme/icon-name';
import { type GenerateOptions, pagesInTitle } from './options';
import { startTask } from './start-task';
import { nounOf, taskTypeOf } from './task-types';

type Order = { content: ContentItem; options: GenerateOptions; title: string };
type Action = {
  key: string;
  task_type: string;
  /** What a whole document calls it, and shows it by, in place of the usual. */
  own?: { label: string; glyph: IconName };
  begin: (order: Order) => Promise<{ task_id: string }>;
};

const sourceOf = ({ content, options: { page_start, page_end }, title }: Order) => ({
  source_content_id: content.id,
  folder_id: content.folder_id ?? undefined,
  title,
  page_start,
  page_end,
});
const modelOf = ({ options: { llm } }: Order) => ({ provider: llm?.provider, model: llm?.model_id });

const ACTIONS: Action[] = [
  { key: 'course', task_type: 'course', begin: beginCourse },
  {
    key: 'outline',
    task_type: 'study_outline',
    begin: (order) => studyApi.generateStudyOutlineAsync(sourceOf(order)),
  },
  {
    key: 'content_outline',
    task_type: 'section_summary',
    own: { label: '内容摘要', glyph: 'reader-outline' },
    begin: (order) => studyApi.generateSectionSummaryAsync(sourceOf(order)),
  },
  { key: 'mindmap', task_type: 'mindmap', begin: (order) => studyApi.generateMindmapAsync(sourceOf(order)) },
  {
    key: 'flashcard',
    task_type: 'flashcard',
    begin: (order) =>
      studyApi.generateFlashcardAsync({
        ...sourceOf(order),
        ...modelOf(order),
        card_type: order.options.card_type,
      }),
  },
  {
    key: 'quiz',
    task_type: 'quiz',
    begin: (order) => studyApi.generateQuizAsync({ ...sourceOf(order), ...modelOf(order) }),
  },
];

async function beginCourse({ content: { file_url, title }, title: title_hint }: Order) {
  if (!file_url) throw new Error('该资料暂无源文件，无法生成课程');
  return courseApi.createCourseViaWorkflowAsync({
    source_file_url: file_url,
    source_file_name: title || title_hint,
    title_hint,
    session_id: `ai_course_${Date.now()}`,
    enrich_content: false,
    max_chapters: 40,
    max_nodes_per_chapter: 15,
  });
}

/** What can be made of a whole document, as its buttons. */
export const AI_GRID_ACTIONS = ACTIONS.flatMap(({ key, task_type, own }) => {
  const { button } = taskTypeOf(task_type);
  return button ? [{ key, ...button, ...own }] : [];
});

/** Has something made of a document, and answers the task's id. */
export async function startFromDocument(content: ContentItem, pageTitle: string, options: GenerateOptions) {
  const action = ACTIONS.find(({ key }) => key === options.actionKey);
  if (!action) return null;
  const { task_type, own, begin } = action;
  const name = options.title.trim() || content.title || pageTitle;
  const noun = own?.label ?? nounOf(taskTypeOf(task_type));
  const title = task_type === 'course' ? name : `${name} - ${noun}${pagesInTitle(options)}`;
  return startTask({ task_type, title, noun, begin: () => begin({ content, options, title }) });
}
