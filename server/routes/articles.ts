/*
 * Serves one article to a signed-in user together with that user's read and starred marks, and
 * stores changes to those marks. Both handlers find the article through the same helper, so an
 * unknown id ends the request before any state row is read or written.
 */
import type { SubscriptionContent } from '@/lib/api/subscriptions';
import type { Context } from '../context';
import { addressOf } from '../files';
import { gone } from '../refusal';

export function articleRoutes({ route, store: { articles, articleStates } }: Context) {
  const articleAt = (id: number) => articles.get(id) ?? gone('文章不存在或已下架');

  route('GET /subscriptions/contents/{content_id}')<SubscriptionContent>(({ user, params, origin }) => {
    const article = articleAt(params.content_id);
    const state = articleStates.first({ user_id: user.id, article_id: article.id });
    // A user who has never marked the article has no row, so both flags fall back to false.
    const { is_read = false, is_starred = false } = state ?? {};
    return { ...article, url: addressOf(origin, article.url), is_read, is_starred };
  });
  route('PATCH /subscriptions/contents/{content_id}/state')(({ user, params, body }) => {
    const own = { user_id: user.id, article_id: articleAt(params.content_id).id };
    // The row is made at the first change; later changes find it again by user and article.
    const state = articleStates.first(own) ?? articleStates.add(own);
    articleStates.change(state.id, { is_read: body.flag('is_read'), is_starred: body.flag('is_starred') });
    return { success: true };
  });
}
