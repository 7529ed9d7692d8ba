import type { Href } from 'expo-router';

type Route = Extract<Extract<Href, { pathname: string }>['pathname'], `/${string}`>;
type Tab = Extract<Route, `/(tabs)/${string}`>;

/** Where a screen lies, spelt in one way: without the folders in brackets, which only tabs carry. */
export type Screen = Exclude<Route, `//${string}` | `/(${string}`> | Tab;

export type ScreenParams = Record<string, string | number | undefined>;

/** A screen as an address within the app, for notices and links that open it later. */
export function linkTo(screen: Screen, params: ScreenParams = {}) {
  const rest = new URLSearchParams();
  for (const [name, value] of Object.entries(params)) if (value !== undefined) rest.set(name, String(value));
  const path = screen.replace(/\[(\w+)\]/g, (_, name: string) => {
    const value = rest.get(name) ?? '';
    rest.delete(name);
    return encodeURIComponent(value);
  });
  return rest.size ? `${path}?${rest}` : path;
}
