import { call, orElse, pick, worked } from './call';
import { list, record } from './complete';
import { loadable } from './loadable';

type AppLook = {
  slug?: string;
  title: string;
  description?: string | null;
  /** A picture's address, an emoji, or nothing. */
  icon?: string | null;
  url?: string | null;
  /** "webview" for one that opens its address inside the app. */
  nav_mode?: string | null;
  miniprogram_path?: string | null;
};
/** `app_id` is the `id` that the app has in the market. */
export type InstalledApp = AppLook & { app_id: number };
export type MarketApp = AppLook & { id: number; category?: string | null };

const coded = { coded: true };
const PAGE_SIZE = 100;
const MOST_PAGES = 40;

export const getInstalledApps = orElse(
  'getInstalledApps',
  [],
  pick('apps', [], call('GET /apps/installed', coded)<{ apps?: InstalledApp[] }>),
);

type MarketPage = { errcode: number; apps: MarketApp[]; total: number };
const marketPage = call('GET /apps/market', {
  defaults: { page_size: PAGE_SIZE },
  // Without a total, a page that isn't full is the last.
  answer: record<MarketPage>({ apps: list(), total: Number.POSITIVE_INFINITY }),
})<MarketPage, { q?: string; page: number }>;
/** All of it, page by page; a refused page ends it. */
const wholeMarket = loadable(marketPage.loads, async ({ q }: { q?: string } = {}) => {
  const found: MarketApp[] = [];
  for (let page = 1; page <= MOST_PAGES; page++) {
    const { errcode, apps, total } = await marketPage({ q: q?.trim(), page });
    if (errcode) break;
    found.push(...apps);
    if (found.length >= total || apps.length < PAGE_SIZE) break;
  }
  return found;
});
export const getMarketApps = orElse('getMarketApps', [], wholeMarket);

export const installApp = worked('installApp', call('POST /apps/{app_id}/install', coded));
export const uninstallApp = worked('uninstallApp', call('DELETE /apps/{app_id}/install', coded));
