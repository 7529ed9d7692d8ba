import { type Href, router } from 'expo-router';
import { Linking } from 'react-native';
import { logger } from './logger';
import { isSignInEnded } from './person';
import { alert } from './platform/dialog';
import type { Screen, ScreenParams } from './screens';

export const HOME = '/(tabs)/preview';
export const LANDING = '/nologin';

/** Back, also from a screen that a link or a reload opened with nothing beneath it: then to the one named. */
export const leaveFor = (beneath: Href) => (router.canGoBack() ? router.back() : router.replace(beneath));
export const goBack = () => leaveFor(HOME);

/**
 * For a screen's `onBack`: where it leads when a link or a reload has opened it with nothing beneath. Without a screen
 * that it belongs to, it leads home.
 */
export const backTo = (screen: Href | undefined) =>
  screen === undefined || router.canGoBack() ? undefined : () => router.replace(screen);

type Id = number | null | undefined;
/** What other screens belong to; nothing where they were opened without it. */
export const lessonAt = (id: Id): Href | undefined =>
  id ? { pathname: '/course/node/[id]', params: { id: String(id) } } : undefined;
export const bankAt = (id: Id): Href | undefined =>
  id ? { pathname: '/question-bank/[id]', params: { id: String(id) } } : undefined;
export const paperAt = (id: Id): Href | undefined =>
  id ? { pathname: '/question-bank/paper-detail/[id]', params: { id: String(id) } } : undefined;

/** Opens the sign-in over a screen, which whoever signs in finds again as it was. */
export const openSignIn = () => router.push({ pathname: '/login', params: { returns: '1' } });

/** For guests. Whose sign-in has ended in the middle of something comes back to it. */
export const openLanding = () => (isSignInEnded() ? openSignIn() : router.push(LANDING));

/** Leaves nothing of the way here to come back to. */
export function startAt(screen: Href) {
  if (router.canDismiss()) router.dismissAll();
  router.replace(screen);
}

/** From wherever the learner is by then, leaving what lies over the tabs. From another tab, the way back leads there. */
export const openTab = (tab: Href) => (router.canDismiss() ? router.dismissTo(tab) : router.navigate(tab));

/** The tools that a learner can add. */
export const openTools = () => openTab({ pathname: '/(tabs)/explore', params: { tab: 'tool' } });

/** Where things are made, at one of its ways. */
export const openCreation = (activeTab: string) =>
  openTab({ pathname: '/(tabs)/ai-create', params: { activeTab } });

/** Leaves the pages of the sign-in: for the screen beneath that asked for it, else for home. */
export const leaveSignIn = (returns: boolean) =>
  returns && router.canGoBack() ? router.back() : startAt(HOME);

/** Opens a page inside the app, under a title until it tells its own. */
export const openWebPage = ({ url, name }: { url: string; name: string }) =>
  router.push({ pathname: '/support/webview', params: { url, name } });

/**
 * Leaves a web address to the phone: its browser, or the player that it has for such a file. Says so when that
 * can't be, where there are words for it.
 */
export async function openOutside(address: string, failed?: { title: string; message: string }) {
  try {
    // Others write such addresses, and some kinds do more than show a page.
    if (!/^https?:\/\//i.test(address)) throw new Error('not a web address');
    await Linking.openURL(address);
  } catch (error) {
    logger.warn('打开链接失败', error);
    if (failed) alert(failed.title, failed.message);
  }
}

/** How long a phone still shows the screen beneath, on which a second press would open the next one again. */
const OPENING = 500;
let opened = { address: '', at: 0 };

export function openPath(pathname: Screen, params?: ScreenParams) {
  const address = JSON.stringify([pathname, params]);
  const at = Date.now();
  if (address === opened.address && at - opened.at < OPENING) return;
  opened = { address, at };
  router.push({ pathname, params } as Href);
}
