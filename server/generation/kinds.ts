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
export type Options = Record<string, unknown>;
/** Makes the result from the text, and answers how to keep it. */
type Kind = (material: Material, options: Options) => Promise<() => Result>;

const DEPTH = 3;
const MOST_MADE = 100;
const numberOf = (value: unknown, usual: number, most = MOST_MADE) =>
  Math.min(Number(value) > 0 ? Math.ceil(Number(value)) : usual, most);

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
    mindmap: text('mindmap', ({ source, title, pages, firstPage }, { depth }) =>
      helpers.ask(source.user_id, 'makeMindmap', title, pages, firstPage, numberOf(depth, DEPTH, 6)),
    ),
    async flashcard({ source, title, pages }, { card_type, count }) {
      const groups = await helpers.ask(source.user_id, 'makeCards', pages, {
        card_type: String(card_type ?? 'keypoint'),
        count: numberOf(count, 15),
      });
      return () => {
        const content = contents.addMade(source, { title, content_format: 'flashcard' });
        flashcards.fill(content, groups);
        return { content_id: content.id, item_count: groups.flatMap(({ cards }) => cards).length };
      };
    },
    async quiz({ source, title, pages }, { quiz_type, count, difficulty }) {
      const questions = await helpers.ask(source.user_id, 'makeQuestions', pages.join('\n'), {
        count: numberOf(count, 10),
        question_type: QUESTION_TYPES[String(quiz_type)],
        difficulty: String(difficulty ?? 'medium'),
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
const QUESTION_TYPES: Record<string, string> = { multiple: 'multiple_choice', true_false: 'true_false' };
