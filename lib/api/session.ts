import { randomUUID } from 'expo-crypto';
import { forgetWithPerson, setPerson, type UserInfo } from '@/lib/person';
import { whenChangedElsewhere } from '@/lib/platform/other-tabs';
import { overReload } from '@/lib/platform/over-reload';
import { secureStore } from '@/lib/platform/secure-store';
import { storage } from '@/lib/platform/storage';
import { USER_INFO_KEY } from '@/lib/sign-in/kept';
import { createQuorvelHttp, type RequestErrorListener } from './http';
import { API_BASE_URL } from './roots';

/** A page that came over plain HTTP has no UUID source. */
function newId() {
  const digits = () => Math.random().toString(36).slice(2);
  try {
    return randomUUID();
  } catch {
    return `${Date.now()}_${digits()}_${digits()}`;
  }
}

let tellOfFailure: RequestErrorListener = () => {};

/** Names who is told of failed requests. */
export const onRequestError = (listener: RequestErrorListener) => {
  tellOfFailure = listener;
};

/** The app's one client, and the sign-in that it keeps. */
export const http = createQuorvelHttp({
  apiBaseUrl: API_BASE_URL,
  storage,
  secureStorage: secureStore,
  fetchImpl: (...call) => fetch(...call),
  newId,
  passOn: overReload,
  onPerson: setPerson,
  onRequestError: (...failure) => tellOfFailure(...failure),
  enableApiLog: __DEV__,
});

// Who signs out leaves nothing in the browser of what they were sending.
forgetWithPerson((staying) => !staying && http.forgetCalls());

export const {
  getAccessToken,
  setAccessToken,
  consumeAuthNotice,
  getUserInfo,
  setUserInfo,
  clearAuthState,
  saveDevAuthSlot,
  loadDevAuthSlot,
  applyDevAuthSlot,
  clearDevAuthSlot,
  isLoggedIn,
  lostSoFar,
} = http;

export const getCurrentUserId = async () => (await getUserInfo())?.id ?? null;

/** Tells the screens who is signed in, at the start; later changes tell themselves. */
export async function readPerson() {
  if (await http.tellPerson()) return;
  // An iPhone keeps the tokens of an app that was removed, but not whose they are.
  try {
    await setUserInfo(await http.request<UserInfo>('/users/me', {}, 10_000));
  } catch {
    await clearAuthState();
  }
}
whenChangedElsewhere(USER_INFO_KEY, readPerson);
