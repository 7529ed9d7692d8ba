import type { Href } from 'expo-router';

/** Screens that something leads to before they are there. Whoever builds one takes it off. */
export const SCREENS_TO_COME = [
  '/tools/photo-cutout',
  '/tools/photo-scan',
  '/tools/qa-assistant',
  '/tools/random-recite',
  '/tools/word-memo',
  '/tools/word-memo/book/[contentId]',
] as const;

type Route = Extract<Extract<Href, { pathname: string }>['pathname'], `/${string}`>;
type Tab = Extract<Route, `/(tabs)/${string}`>;

/** Where a screen lies, spelt in one way: without the folders in brackets, which only tabs carry. */
export type Screen = Exclude<Route, `//${string}` | `/(${string}`> | Tab | (typeof SCREENS_TO_COME)[number];
