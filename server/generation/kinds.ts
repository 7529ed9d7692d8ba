import type { Context } from '../context';
import type { Content } from '../library/records';
import type { Result } from './tasks';

export type Material = {
  source: Content;
  title: string;
  /** The text of the pages asked for, the first of which has this number. */
  pages: string[];
  firstPage: number;
};
export const CARD_TYPES = ['keypoint', 'definition', 'qa'] as const;
export const QUIZ_TYPES = ['single', 'multiple', 'true_false'] as const;
/** What the learner chose; each kind reads what belongs to it. */
export type Options = {
  page_start?: number;
  page_end?: number;
  count?: number;
  depth?: number;
  card_type?: (typeof CARD_TYPES)[number];
  quiz_type?: (typeof QUIZ_TYPES)[number];
  difficulty?: string;
};
/** Makes the result from the text, and answers how to keep it. */
type Kind = (material: Material, options: Options) => Promise<() => Result>;

/** What can be made of a document: one function for each, from its text and the learner's options. */
export function kindsOf({ contents, flashcards, banks, helpers }: Context) {
  const text =
    (content_format: string, write: (material: Material, options: Options) => Promise<string>): Kind =>
    async (material, options) => {
      const made = await write(material, options);
      return () => {
        const { id } = contents.addMade(material.source, {
          title: material.title,
          content_format,
          text: made,
        });
        return { content_id: id, item_count: 1 };
      };
    };

  return {
    study_outline: text('study_outline', ({ source, title, pages, firstPage }) =>
      helpers.ask(source.user_id, 'makeOutline', title, pages, firstPage),
    ),
    section_summary: text('section_summary', ({ source, title, pages, firstPage }) =>
      helpers.ask(source.user_id, 'makeSummary', title, pages, firstPage),
    ),
    mindmap: text('mindmap', ({ source, title, pages, firstPage }, { depth = 3 }) =>
      helpers.ask(source.user_id, 'makeMindmap', title, pages, firstPage, depth),
    ),
    async flashcard({ source, title, pages }, { card_type, count = 15 }) {
      const groups = await helpers.ask(source.user_id, 'makeCards', pages, { card_type, count });
      return () => {
        const content = contents.addMade(source, { title, content_format: 'flashcard' });
        flashcards.fill(content, groups);
        return { content_id: content.id, item_count: groups.flatMap(({ cards }) => cards).length };
      };
    },
    async quiz({ source, title, pages }, { quiz_type = 'single', count = 10, difficulty = 'medium' }) {
      const questions = await helpers.ask(source.user_id, 'makeQuestions', pages.join('\n'), {
        count,
        question_type: QUESTION_TYPES[quiz_type],
        difficulty,
      });
      return () => {
        const content = contents.addMade(source, { title, content_format: 'quiz' });
        banks.add({ title, user_id: source.user_id, content_id: content.id }, questions);
        return { content_id: content.id, item_count: questions.length };
      };
    },
  } satisfies Record<string, Kind>;
}

/** "single" is what the app sends when nobody chose: a mixture is worth more than ten of a kind. */
const QUESTION_TYPES = { single: undefined, multiple: 'multiple_choice', true_false: 'true_false' };
