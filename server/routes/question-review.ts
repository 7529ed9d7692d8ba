import type { Page } from '@/lib/api/call';
import type { GroupProgress, QuestionBankItem, ReviewCounts, StarToggle } from '@/lib/api/question-banks';
import { itemsToReview } from '../banks/finding';
import { shownItem } from '../banks/questions';
import type { Context } from '../context';

/** What a learner comes back to: wrong answers, stars, and how far each chapter has been practised. */
export function questionReviewRoutes({ route, store, banks }: Context) {
  for (const kind of ['wrong', 'favorite'] as const)
    route.open(`GET /question-banks/{bank_id}/practice/${kind}-items`)<Page<QuestionBankItem>>(
      ({ user, params, query, origin }) => {
        const ids = itemsToReview(store, user, banks.seen(user, params.bank_id), kind);
        const items = store.bankItems.where({ id: ids }, query.slice(200));
        return { items: items.map((item) => shownItem(item, origin)), total: ids.length };
      },
    );

  route.open('GET /question-banks/{bank_id}/practice/group-progress')<GroupProgress[]>(({ user, params }) => {
    const mine = { user_id: user?.id ?? 0, bank_id: banks.seen(user, params.bank_id).id };
    const answered = store.lastVerdicts.countBy('group_id', mine);
    const correct = store.lastVerdicts.countBy('group_id', { ...mine, is_correct: true });
    return [...answered].flatMap(([group_id, answered_count]) =>
      group_id === null ? [] : { group_id, answered_count, correct_count: correct.get(group_id) ?? 0 },
    );
  });
  route.open('POST /question-banks/practice/review-counts')<ReviewCounts>(({ user, body }) => {
    const mine = { user_id: user?.id ?? 0, bank_id: body.ids('bank_ids') };
    const wrong = store.lastVerdicts.countBy('bank_id', { ...mine, is_correct: false });
    const favorite = store.itemFavorites.countBy('bank_id', mine);
    const notes = store.itemNotes.countBy('bank_id', mine);
    return Object.fromEntries(
      mine.bank_id.map((id) => [
        id,
        { wrong: wrong.get(id) ?? 0, favorite: favorite.get(id) ?? 0, notes: notes.get(id) ?? 0 },
      ]),
    );
  });

  route('POST /question-banks/{bank_id}/items/{item_id}/favorite')<StarToggle>(({ user, params, body }) => {
    const { id: item_id, bank_id } = banks.item(user, params);
    const star = store.itemFavorites.first({ item_id, user_id: user.id });
    const is_favorited = body.flag('is_favorited') ?? !star;
    if (is_favorited) {
      const { id } = star ?? store.itemFavorites.add({ user_id: user.id, bank_id, item_id });
      return { is_favorited, favorite_id: id };
    }
    if (star) store.itemFavorites.remove(star.id);
    return { is_favorited, favorite_id: null };
  });
  route.open('GET /question-banks/{bank_id}/items/favorites-status')<Record<string, number | null>>(
    ({ user, query }) => {
      const item_id = query.ids('item_ids');
      const stars = store.itemFavorites.where({ item_id, user_id: user?.id ?? 0 });
      const none = Object.fromEntries(item_id.map((id) => [id, null]));
      return { ...none, ...Object.fromEntries(stars.map((star) => [star.item_id, star.id])) };
    },
  );
}
