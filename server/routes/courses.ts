import type { Course } from '@/lib/api/courses';
import type { Context } from '../context';
import { pathOf } from '../files';

export function courseRoutes({ route, store, courses }: Context) {
  route.open('GET /learning/courses')<Course[]>(({ user, query, origin }) =>
    user && !query.flag('include_public')
      ? courses.listed(store.courses.where({ user_id: user.id }, { newest: true, ...query.slice() }), origin)
      : [],
  );
  route.open('GET /learning/courses/by-source-url')<Course[]>(({ user, query, origin }) => {
    const source_file = pathOf(query.typed('source_file_url') ?? '');
    if (!user || !source_file) return [];
    return courses.listed(store.courses.where({ user_id: user.id, source_file }, { newest: true }), origin);
  });
  route('GET /learning/courses/{id}')<Course>(({ user, params, origin }) =>
    courses.shown(courses.own(user, params.id), origin),
  );
  route('POST /learning/items/{item_id}/progress')(({ user, params, query }) => {
    const percent = Math.min(query.amount('progress_percent') ?? 0, 100);
    courses.study(user, params.item_id, percent, query.flag('completed') ?? false);
    return { success: true };
  });
  route('DELETE /learning/courses/{id}')(({ user, params }) => {
    courses.remove(courses.own(user, params.id));
    return { success: true };
  });
}
