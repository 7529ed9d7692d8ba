import type { Source } from '@/lib/api/generation';
import { studyApi } from '@/lib/api/study';
import { type GenerateOptions, pagesInTitle } from './options';
import { startTask } from './start-task';
import { nounOf, taskTypeOf } from './task-types';

type Begin = (source: Source, options: GenerateOptions) => Promise<{ task_id: string }>;

const modelOf = ({ llm }: GenerateOptions) =>
  llm === undefined ? {} : { provider: llm?.provider ?? null, model: llm?.model_id ?? null };

/** The call that begins each kind, with what it takes of the learner's choices. */
const CALLS = {
  study_outline: (source) => studyApi.generateStudyOutlineAsync(source),
  section_summary: (source) => studyApi.generateSectionSummaryAsync(source),
  question_study: (source) => studyApi.generateQuestionStudyAsync(source),
  mindmap: (source) => studyApi.generateMindmapAsync(source),
  slides: (source, { slide_count, slide_theme: theme, style_hint, freestyle }) =>
    studyApi.generateSlidesAsync({ ...source, slide_count, theme, style_hint, freestyle }),
  flashcard: (source, { card_type }) => studyApi.generateFlashcardAsync({ ...source, card_type }),
  quiz: (source) => studyApi.generateQuizAsync(source),
  cloze: (source) => studyApi.generateClozeAsync(source),
} satisfies Record<string, Begin>;

export type Kind = keyof typeof CALLS;

type Order = Source & {
  /** Names the result, together with what it is and the pages that it is made from. */
  name: string;
  noun?: string;
  /** Stands behind the name, where that is another word. */
  suffix?: string;
};

/** Has something made, and answers the task's id; null after a refusal. */
export function generate(
  kind: Kind,
  { name, noun = nounOf(taskTypeOf(kind)), suffix = noun, ...source }: Order,
  options: GenerateOptions,
) {
  const { page_start, page_end } = options;
  // Cards may be made from a document that is called so already.
  const named = name.endsWith(` - ${suffix}`) ? name : `${name} - ${suffix}`;
  const title = `${named}${pagesInTitle(options)}`;
  const begin = () => CALLS[kind]({ ...source, ...modelOf(options), title, page_start, page_end }, options);
  return startTask({ task_type: kind, title, noun, begin });
}
