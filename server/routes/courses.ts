import type { Context } from '../context';
import { pathOf } from '../files';
import { sliceOf } from '../route';

export function courseRoutes({ route, store, courses }: Context) {
  route.open('GET /learning/courses', ({ user, query, origin }) =>
    user && query.include_public !== 'true'
      ? courses.listed(store.courses.where({ user_id: user.id }, { newest: true, ...sliceOf(query) }), origin)
      : [],
  );
  route.open('GET /learning/courses/by-source-url', ({ user, query, origin }) => {
    const source_file = pathOf(String(query.source_file_url ?? ''));
    if (!user || !source_file) return [];
    return courses.listed(store.courses.where({ user_id: user.id, source_file }, { newest: true }), origin);
  });
  route(
    'GET /learning/courses/{id}',
    ({ user, params, origin }) => courses.listed([courses.own(user, params.id)], origin)[0],
  );
  route('POST /learning/items/{item_id}/progress', ({ user, params, query }) => {
    const percent = Math.min(Math.max(Number(query.progress_percent) || 0, 0), 100);
    courses.study(user, params.item_id, percent, query.completed === 'true');
    return { success: true };
  });
  route('DELETE /learning/courses/{id}', ({ user, params }) => {
    courses.remove(courses.own(user, params.id));
    return { success: true };
  });
}
