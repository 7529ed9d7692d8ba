import type { ItemFilter } from '@/lib/api/question-banks';
import { stripHtmlForPreview } from '@/lib/practice/preview-text';
import type { Store, User } from '../store';
import type { Bank, Item } from './records';

export type Filters = Omit<ItemFilter, 'offset' | 'limit'>;

/** The questions of a bank that a list, a round or a download asks for, in the bank's order or at random. */
export function findItems(
  store: Store,
  { id: bank_id }: Pick<Bank, 'id'>,
  { group_id, question_type, difficulty, keyword, knowledge_point_id, tag }: Filters,
  slice: { limit?: number; offset?: number; atRandom?: boolean } = {},
): { items: Item[]; total: number } {
  const fields = {
    bank_id,
    group_id: group_id && chapterAndBelow(store, bank_id, group_id),
    question_type,
    difficulty,
  };
  if (!keyword && !knowledge_point_id && !tag)
    return { items: store.bankItems.where(fields, slice), total: store.bankItems.count(fields) };

  const found = store.bankItems
    .pick(fields, ['question', 'tags', 'knowledge_point_ids'], { letters: keyword })
    .filter(
      (item) =>
        (!tag || item.tags.includes(tag)) &&
        (!knowledge_point_id || item.knowledge_point_ids.includes(knowledge_point_id)) &&
        stripHtmlForPreview(item.question).includes(keyword ?? ''),
    )
    .map(({ id }) => id);
  return { items: store.bankItems.where({ id: found }, slice), total: found.length };
}

function chapterAndBelow(store: Store, bank_id: number, group_id: number) {
  const groups = store.bankGroups.where({ bank_id });
  const withBelow = (id: number): number[] => [
    id,
    ...groups.filter(({ parent_id }) => parent_id === id).flatMap((group) => withBelow(group.id)),
  ];
  return withBelow(group_id);
}

/** The questions that a learner got wrong the last time, or has starred. */
export function itemsToReview(
  store: Store,
  user: User | null,
  { id: bank_id }: Bank,
  kind: 'wrong' | 'favorite',
) {
  const mine = { user_id: user?.id ?? 0, bank_id };
  const marks =
    kind === 'wrong'
      ? store.lastVerdicts.where({ ...mine, is_correct: false })
      : store.itemFavorites.where(mine);
  return marks.map(({ item_id }) => item_id);
}
