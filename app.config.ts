import type { ConfigContext } from 'expo/config';

/** `npm run bench` builds its empty page from this project too, with routes of its own. */
export default ({ config }: ConfigContext) =>
  process.env.ROUTES ? { ...config, extra: { router: { root: process.env.ROUTES } } } : config;
