import { randomUUID } from 'expo-crypto';
import { setPerson } from '@/lib/person';
import { secureStore } from '@/lib/platform/secure-store';
import { store } from '@/lib/platform/store';
import { createQuorvelHttp, type RequestErrorListener } from './http';
import { API_BASE_URL } from './roots';

/** A page that came over plain HTTP has no UUID source. */
function newDeviceId() {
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
  storage: store,
  secureStorage: secureStore,
  fetchImpl: (...call) => fetch(...call),
  newDeviceId,
  onPerson: setPerson,
  onRequestError: (...failure) => tellOfFailure(...failure),
  enableApiLog: __DEV__,
});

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
} = http;

export const getCurrentUserId = async () => (await getUserInfo())?.id ?? null;

/** Tells the screens who is signed in, once at the start; later changes tell themselves. */
export const readPerson = async () => {
  const [token, user] = await Promise.all([getAccessToken(), getUserInfo()]);
  setPerson(token ? user : null);
};
