/*
 * Gathers events in memory and posts them in batches through an adapter that supplies the device,
 * the stored id and the network call. The specific tracking methods shape their arguments and end
 * in `track`, which stamps an event and appends it to `buffer`. `flush` empties that buffer batch
 * by batch, set off by the timer from `init`, by a buffer that is full enough, by `stop` or by a
 * caller. `flushing` allows one post at a time, and `refused` keeps new events from setting off
 * posts after a failure.
 */
import { logger } from '@/lib/logger';

type Category = 'page' | 'interaction' | 'business' | 'system';
type Properties = Record<string, unknown>;
type Device = { platform: string; app_version: string; device_model: string; os_version: string };
type Details = { pagePath?: string; referrer?: string; properties?: Properties; durationMs?: number };

export type TrackingEvent = Device & {
  event_name: string;
  event_category: Category;
  page_path?: string;
  referrer?: string;
  properties?: Properties;
  session_id: string;
  duration_ms?: number;
  client_ts: string;
};
/**
 * `anonymous_id` is undefined in a batch that leaves before `init` has read or made one.
 */
type Batch = { anonymous_id?: string; events: TrackingEvent[] };
type PostOptions = { keepalive: boolean };

/** What tracking needs of the app around it. */
export type TrackingAdapter = {
  device: Device;
  getAnonymousId: () => Promise<string | null>;
  setAnonymousId: (id: string) => Promise<unknown>;
  postEvents: (url: string, body: Batch, options: PostOptions) => Promise<{ ok: boolean; status: number }>;
};

/** While the server refuses, older events give way to newer ones. */
const MOST_HELD = 300;

/** Collects what happens in the app and posts it in batches. It never disturbs whoever tells it something. */
export function createTrackingCore(
  apiBaseUrl: string,
  adapter: TrackingAdapter,
  { flushIntervalMs = 10_000, maxBufferSize = 30, maxBatchSize = 50 } = {},
) {
  // Drops one closing slash, so that a base ending in "/v1/" gives "/v1/tracking/events" without a
  // double slash.
  const eventsUrl = `${apiBaseUrl.replace(/\/$/, '')}/tracking/events`;
  let buffer: TrackingEvent[] = [];
  let anonymousId: string | undefined;
  let sessionId = newId();
  let timer: ReturnType<typeof setInterval> | undefined;
  let inited = false;
  let flushing = false;
  let refused = false;

  async function readAnonymousId() {
    const kept = await adapter.getAnonymousId();
    if (kept) return kept;
    const made = newId();
    // Stored before it is handed out, so that the next start finds the same id.
    await adapter.setAnonymousId(made);
    return made;
  }

  async function init() {
    if (inited) return;
    // Set before anything is awaited, so a second call can't start a second timer.
    inited = true;
    sessionId = newId();
    timer = setInterval(flush, flushIntervalMs);
    // If the id can't be read or stored, a new one serves for this run, and `init` doesn't reject.
    anonymousId = await readAnonymousId().catch(newId);
  }

  function stop() {
    clearInterval(timer);
    // Starts a last post without waiting for it; it does nothing if one is already under way.
    flush();
  }

  async function flush({ keepalive = false } = {}) {
    if (flushing || !buffer.length) return;
    flushing = true;
    // Taken out before the request starts: what is tracked meanwhile gathers in `buffer` and waits
    // for a later batch.
    const events = buffer.splice(0, maxBatchSize);
    try {
      const { ok, status } = await adapter.postEvents(
        eventsUrl,
        { anonymous_id: anonymousId, events },
        { keepalive },
      );
      refused = !ok;
      if (refused) logger.warn(`[Tracking] flush failed: ${status}`);
    } catch (error) {
      refused = true;
      logger.warn('[Tracking] flush error', error);
    }
    // The batch returns in front of what came meanwhile, which keeps the order, and the cut falls
    // on the oldest. 50 returned before 280 newer ones make 330, of which the first 30 are
    // dropped.
    if (refused) buffer = [...events, ...buffer].slice(-MOST_HELD);
    flushing = false;
  }

  function track(
    event_name: string,
    event_category: Category = 'page',
    { pagePath, referrer, properties, durationMs }: Details = {},
  ) {
    // The time at which it happened, not at which it is sent, since an event may wait through many
    // refusals.
    const client_ts = new Date().toISOString();
    buffer.push({
      event_name,
      event_category,
      ...adapter.device,
      page_path: pagePath,
      referrer,
      properties,
      session_id: sessionId,
      duration_ms: durationMs,
      client_ts,
    });
    // Also holds the limit during a post, when `flush` returns at once and the buffer keeps
    // growing.
    buffer = buffer.slice(-MOST_HELD);
    // A server that refuses is asked again by the timer, not by every event.
    if (buffer.length >= maxBufferSize && !refused) flush();
  }

  const business = (name: string, properties?: Properties, durationMs?: number) =>
    track(name, 'business', { properties, durationMs });

  return {
    init,
    stop,
    flush,
    track,
    trackPageView: (pagePath: string, properties?: Properties) =>
      track('page_view', 'page', { pagePath, properties }),
    trackPageLeave: (pagePath: string, durationMs: number, properties?: Properties) =>
      track('page_leave', 'page', { pagePath, durationMs, properties }),
    // `extra` is spread last, here and in the methods below that take it, so a key of the same
    // name in it replaces the argument.
    trackClick: (button_name: string, extra?: Properties) =>
      track('button_click', 'interaction', { properties: { button_name, ...extra } }),
    trackLogin: (login_method: string, is_new_user: boolean, extra?: Properties) =>
      business('user_login', { login_method, is_new_user, ...extra }),
    trackRegister: (register_method: string, extra?: Properties) =>
      business('user_register', { register_method, ...extra }),
    trackFirstQuestionAfterRegister: (properties?: Properties) =>
      business('first_question_after_register', properties),
    trackStudyStart: (study_type: string, extra?: Properties) =>
      business('study_start', { study_type, ...extra }),
    trackStudyEnd: (study_type: string, durationMs: number, extra?: Properties) =>
      business('study_end', { study_type, ...extra }, durationMs),
    trackAgentChat: (action: string, extra?: Properties) => business('agent_chat', { action, ...extra }),
    trackGenerate: (skill: string, extra?: Properties) => business('agent_generate', { skill, ...extra }),
    trackError: (error_type: string, message: string, extra?: Properties) =>
      track('client_error', 'system', { properties: { error_type, message, ...extra } }),
    trackAppForeground: (properties?: Properties) => track('app_foreground', 'page', { properties }),
    trackAppBackground: (properties?: Properties) => track('app_background', 'page', { properties }),
  };
}

/** A random UUID. These ids guard nothing, so that any source of chance serves. */
const newId = () =>
  'xxxxxxxx-xxxx-4xxx-yxxx-xxxxxxxxxxxx'.replace(/[xy]/g, (place) => {
    const digit = Math.floor(Math.random() * 16);
    // The `y` place may only be 8, 9, a or b in a version 4 UUID: a digit of 13 leaves 1 after
    // division by 4 and gives 9.
    return (place === 'x' ? digit : 8 + (digit % 4)).toString(16);
  });
