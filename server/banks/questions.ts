import type { QuestionBankItem } from '@/lib/api/question-banks';
import { DIFFICULTIES, QUESTION_TYPES } from '@/lib/practice/questions';
import { addressOf } from '../files';
import { KIND } from '../making/paper/marks';
import type { PrintedFormat } from '../printing/print';
import { type Shown, without } from '../shown';
import type { Store } from '../store';
import type { Bank, Item, QuestionDraft } from './records';

/** What a question may be said to be, where one is to be made or drawn. */
export const TYPE_KEYS = Object.keys(QUESTION_TYPES);
export const DIFFICULTY_KEYS = Object.keys(DIFFICULTIES);

/** Finds the chapter that the titles lead to, from another or from the highest, and makes what is missing of it. */
function chapterFinder(store: Store, bank_id: number) {
  const placeOf = (parent_id: number | null, title: string) => `${parent_id}/${title}`;
  const known = new Map(
    store.bankGroups.where({ bank_id }).map(({ id, parent_id, title }) => [placeOf(parent_id, title), id]),
  );
  return (titles: string[], from: number | null = null) =>
    titles.reduce((parent_id, title) => {
      const place = placeOf(parent_id, title);
      const id = known.get(place) ?? store.bankGroups.add({ bank_id, parent_id, title }).id;
      known.set(place, id);
      return id;
    }, from);
}

/** What heads a part of a paper tells nothing to learn: "二、多项选择题（每题2分）". */
const OF_TYPE = new RegExp(`${KIND}|题|^(?:part|section|案例|材料)`, 'i');
function pointFinder(store: Store, bank_id: number) {
  const known = new Map(store.knowledgePoints.where({ bank_id }).map(({ id, title }) => [title, id]));
  return (title: string) => {
    const id = known.get(title) ?? store.knowledgePoints.add({ bank_id, title }).id;
    known.set(title, id);
    return id;
  };
}

const OTHERS = '其他题目';
/** A chapter leads to those below it: what lies beside them gets one of its own, or nobody would find it. */
export function gatherOthers(store: Store, bank_id: number) {
  const chapterOf = chapterFinder(store, bank_id);
  for (const parent of new Set(store.bankGroups.where({ bank_id }).map(({ parent_id }) => parent_id))) {
    const item_id = store.bankItems.where({ bank_id, group_id: parent }).map(({ id }) => id);
    if (!item_id.length) continue;
    const group_id = chapterOf([OTHERS], parent);
    for (const id of item_id) store.bankItems.change(id, { group_id });
    for (const { id } of store.lastVerdicts.where({ item_id })) store.lastVerdicts.change(id, { group_id });
  }
}

/** The kept files that questions show. */
export const keptPicturesIn = (questions: object) =>
  new Set(JSON.stringify(questions).match(/\/uploads\/[\w.]+/g));

/** Such a file stays as long as a bank needs it. */
export function needPictures({ bankPictures }: Store, bank_id: number, questions: object) {
  for (const file of keptPicturesIn(questions))
    if (!bankPictures.count({ bank_id, file })) bankPictures.add({ bank_id, file });
}

/** Puts questions into a bank, under chapters and knowledge points that are made as they come up. */
export function addQuestions(store: Store, { id: bank_id }: Bank, drafts: QuestionDraft[]) {
  store.together(() => {
    const chapterOf = chapterFinder(store, bank_id);
    const pointOf = pointFinder(store, bank_id);
    for (const { chapter = [], knowledge_points = [], tags = [], ...question } of drafts) {
      const category_label = chapter.findLast((title) => !OF_TYPE.test(title)) ?? '';
      // Under a question its chapter stands as a point, too: where it is the only one, the bank counts it.
      const points = knowledge_points.length ? knowledge_points : [category_label].filter(Boolean);
      store.bankItems.add({
        ...question,
        bank_id,
        group_id: chapterOf(chapter),
        category_label,
        tags: [...new Set([...tags, ...knowledge_points])],
        knowledge_point_ids: [...new Set(points)].map(pointOf),
      });
    }
    gatherOthers(store, bank_id);
    needPictures(store, bank_id, drafts);
  });
}

/** The way to each chapter: its title and those above it, the highest first. */
export function chapterPaths(store: Store, bank_id: number) {
  const paths = new Map<number | null, string[]>();
  // A chapter was there before what lies in it.
  for (const { id, parent_id, title } of store.bankGroups.where({ bank_id }))
    paths.set(id, [...(paths.get(parent_id) ?? []), title]);
  return paths;
}

/** Questions as they were before they lay in a bank. */
export function draftsOf(store: Store, { id: bank_id }: Pick<Bank, 'id'>, items: Item[]) {
  const chapters = chapterPaths(store, bank_id);
  const points = new Map(store.knowledgePoints.where({ bank_id }).map(({ id, title }) => [id, title]));
  return items.map(
    ({ id: _, bank_id: __, category_label, group_id, knowledge_point_ids, tags, ...question }) => {
      const titles = knowledge_point_ids.flatMap((id) => points.get(id) ?? []);
      const knowledge_points = titles.filter((title) => title !== category_label);
      return {
        ...question,
        chapter: (group_id && chapters.get(group_id)) || [],
        knowledge_points,
        tags: tags.filter((tag) => !knowledge_points.includes(tag)),
      };
    },
  );
}

type WithPictures = Pick<Item, 'question' | 'answer' | 'explanation' | 'question_image_url' | 'options'>;

/** Pictures get whole addresses, which open from anywhere. */
export function withAddresses<Question extends WithPictures>(item: Question, origin: string): Question {
  const inHtml = (html: string) => html.replaceAll('src="/uploads/', `src="${origin}/uploads/`);
  return {
    ...item,
    question: inHtml(item.question),
    answer: inHtml(item.answer),
    explanation: inHtml(item.explanation),
    question_image_url: addressOf(origin, item.question_image_url),
    options: item.options.map((option) => ({ ...option, image_url: addressOf(origin, option.image_url) })),
  };
}

/** A question as the app gets it. */
export const shownItem = (item: Item, origin: string): Shown<QuestionBankItem> =>
  withAddresses(without(item, 'knowledge_point_ids'), origin);

/** What a file of questions can be. */
export const PRINTED_FORMATS = ['pdf', 'docx', 'md', 'json', 'txt'] as const satisfies PrintedFormat[];

/** A question on paper. Without `answer` and `explanation` nothing in the file gives them away. */
export type PrintedQuestion = Omit<QuestionDraft, 'answer'> & {
  answer?: string;
  section?: string;
  score?: number;
};
export const onPaper = (
  { answer, explanation, ...question }: QuestionDraft,
  withAnswer: boolean,
  withExplanation: boolean,
): PrintedQuestion => ({
  ...question,
  ...(withAnswer && { answer }),
  ...(withExplanation && { explanation }),
});
