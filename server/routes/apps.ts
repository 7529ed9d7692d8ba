import type { InstalledApp, MarketApp } from '@/lib/api/apps';
import type { Context } from '../context';

/** The mini-apps that learners keep at hand. */
export function appRoutes({ route, apps }: Context) {
  route('GET /apps/installed')<{ apps: InstalledApp[] }>(({ user }) => ({ apps: apps.of(user.id) }));
  route.open('GET /apps/market')<{ errcode: number; apps: MarketApp[]; total: number }>(({ query }) => {
    const found = apps.market(query.text('q'));
    const { offset, limit } = query.slice();
    return { errcode: 0, apps: found.slice(offset, offset + limit), total: found.length };
  });
  route('POST /apps/{app_id}/install')(({ user, params }) => {
    apps.choose(user.id, params.app_id, true);
    return { success: true };
  });
  route('DELETE /apps/{app_id}/install')(({ user, params }) => {
    apps.choose(user.id, params.app_id, false);
    return { success: true };
  });
}
