import type { Href } from 'expo-router';

type Route = Extract<Extract<Href, { pathname: string }>['pathname'], `/${string}`>;
type Tab = Extract<Route, `/(tabs)/${string}`>;

/** Where a screen lies, spelt in one way: without the folders in brackets, which only tabs carry. */
export type Screen = Exclude<Route, `//${string}` | `/(${string}`> | Tab;
