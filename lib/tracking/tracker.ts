import { fetchWithTimeout } from '@/lib/api/fetch-with-timeout';
import { bearer } from '@/lib/api/http';
import { API_BASE_URL } from '@/lib/api/roots';
import { getAccessToken, onRequestError } from '@/lib/api/session';
import { device } from '@/lib/platform/device';
import { storage } from '@/lib/platform/storage';
import { createTrackingCore } from './core';

const ANONYMOUS_ID_KEY = 'tracking_anonymous_id';

/** The app's one record of what is done in it. */
export const tracker = createTrackingCore(API_BASE_URL, {
  device: { platform: 'app', ...device },
  getAnonymousId: () => storage.getItem(ANONYMOUS_ID_KEY),
  setAnonymousId: (id) => storage.setItem(ANONYMOUS_ID_KEY, id),
  // Not through the client: a failed post must neither renew the sign-in nor make further events.
  async postEvents(url, body, { keepalive }) {
    const headers = { 'Content-Type': 'application/json', ...bearer(await getAccessToken()) };
    return fetchWithTimeout(url, { method: 'POST', headers, body: JSON.stringify(body), keepalive });
  },
});

onRequestError(tracker.trackError);
