import { type Loadable, loadable } from '@/lib/api/loadable';
import {
  getQuestionBankFavoriteItems,
  getQuestionBankGroups,
  getQuestionBankNotedItems,
  getQuestionBankWrongItems,
  getQuestionItemsFavoritesStatus,
  type QuestionBankGroup,
  type QuestionBankItem,
  type QuestionItemNote,
  type ReviewCounts,
} from '@/lib/api/question-banks';
import { grouped } from '@/lib/grouped';
import { toTheEnd } from '@/lib/load';
import { shortTypeLabel } from '@/lib/practice/questions';
import type { Screen } from '@/lib/screens';
import type { IconName } from '@/lib/theme/icon-name';
import type { Tint } from '@/lib/theme/use-theme';

export type ReviewedQuestion = QuestionBankItem & {
  note?: QuestionItemNote;
  /** Undefined where it isn't known, or doesn't matter. */
  isStarred?: boolean;
};
type Asked = { bank_id: number };
type Part = Asked & { limit?: number; offset?: number };

export type Review = Tint & {
  page: Screen;
  title: string;
  /** What the server counts of them in each bank. */
  count: keyof ReviewCounts[string];
  load: Loadable<Asked, ReviewedQuestion[]>;
  /** Under their chapters and to be chosen by their types; otherwise in the order of the server. */
  isSorted: boolean;
  /** How practice opens on one of them. */
  practise: (item: QuestionBankItem) => Record<string, string>;
  icon: IconName;
  /** "12 道错题" */
  counted: (count: number) => string;
  none: { icon: IconName; title: string; description: string };
};

/** What a learner comes back to in a bank. */
export const REVIEWS = {
  wrong: {
    page: '/question-bank/wrong',
    title: '错题本',
    count: 'wrong',
    load: toTheEnd(
      loadable('wrong questions', async (part: Part) => {
        const { items } = await getQuestionBankWrongItems.orThrow(part);
        const item_ids = items.map(({ id }) => id);
        const stars = await getQuestionItemsFavoritesStatus.quietly({ bank_id: part.bank_id, item_ids });
        return items.map((item) => ({ ...item, isStarred: stars ? stars[item.id] != null : undefined }));
      }),
    ),
    isSorted: true,
    practise: ({ id }) => ({ filter: 'wrong', itemId: String(id) }),
    icon: 'alert-circle',
    color: '#dc2626',
    fill: '#fee2e2',
    counted: (count) => `${count} 道错题`,
    none: {
      icon: 'alert-circle-outline',
      title: '当前题库还没有错题',
      description: '完成练习后错题会自动收集到此处',
    },
  },
  favorites: {
    page: '/question-bank/favorites',
    title: '收藏题目',
    count: 'favorite',
    load: toTheEnd(
      loadable('favorite questions', async (part: Part) => {
        const { items } = await getQuestionBankFavoriteItems.orThrow(part);
        return items.map((item) => ({ ...item, isStarred: true }));
      }),
    ),
    isSorted: true,
    practise: ({ id }) => ({ filter: 'favorite', itemId: String(id) }),
    icon: 'star',
    color: '#b45309',
    fill: '#fef3c7',
    counted: (count) => `${count} 道收藏题目`,
    none: {
      icon: 'star-outline',
      title: '当前题库还没有收藏题目',
      description: '在练习中收藏题目后会出现在此处',
    },
  },
  notes: {
    page: '/question-bank/notes',
    title: '我的笔记',
    count: 'notes',
    load: toTheEnd(
      loadable('noted questions', async (part: Part) => {
        const { items } = await getQuestionBankNotedItems.orThrow(part);
        return items.map(({ item, note }) => ({ ...item, note }));
      }),
    ),
    isSorted: false,
    practise: ({ id, group_id }) => ({ itemId: String(id), ...(group_id && { groupId: String(group_id) }) }),
    icon: 'document-text-outline',
    color: '#3D5AD4',
    fill: '#e9eeff',
    counted: (count) => `${count} 道有笔记的题目`,
    none: {
      icon: 'document-text-outline',
      title: '当前题库还没有笔记',
      description: '在练习时为题目添加笔记，会汇总到此处',
    },
  },
} satisfies Record<string, Review>;

/** Each chapter's titles from the top: "力学 / 牛顿定律". */
export function buildGroupPathMap(tree: QuestionBankGroup[], above = ''): Map<number, string> {
  return new Map(
    tree.flatMap(({ id, title, children = [] }) => {
      const path = above ? `${above} / ${title}` : title;
      return [[id, path] as const, ...buildGroupPathMap(children, path)];
    }),
  );
}

export const sectionTitleOf = ({ group_id }: QuestionBankItem, paths: Map<number, string>) =>
  group_id ? paths.get(group_id) || `章节 ${group_id}` : '未分组';

export const ALL_TYPES = 'all';

/** The types that occur, with how many questions there are of each. */
export function typeChips(questions: ReviewedQuestion[]) {
  const types = grouped(questions, ({ question_type }) => question_type);
  return [
    { value: ALL_TYPES, label: '全部', count: questions.length },
    ...[...types].map(([value, { length }]) => ({ value, label: shortTypeLabel(value), count: length })),
  ];
}

const numbered = (questions: ReviewedQuestion[]) =>
  questions.map((question, place) => ({ ...question, place: place + 1 }));

/** By chapter; each question with its place among those of its chapter. */
export const sectionsOf = (questions: ReviewedQuestion[], paths: Map<number, string>) =>
  [...grouped(questions, (question) => sectionTitleOf(question, paths))].map(([title, inside]) => ({
    title,
    data: numbered(inside),
  }));

/** All of them as one; an empty list has no sections. */
export const wholeSection = (questions: ReviewedQuestion[]) =>
  questions.length ? [{ title: '', data: numbered(questions) }] : [];

/** The chapters of a bank by their paths. */
export const groupPaths = loadable('paths of chapters', async ({ bank_id }: Asked) =>
  buildGroupPathMap(await getQuestionBankGroups.orThrow({ bank_id })),
);
