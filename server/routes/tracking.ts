/*
 * Stores batches of client events, from signed-in and anonymous visitors alike, after reducing
 * each to the listed fields plus its free-form properties.
 */
import type { TrackingEvent } from '@/lib/tracking/core';
import type { Context } from '../context';
import type { Done } from '../route';

const MOST_AT_ONCE = 50;
const FIELDS = [
  'event_name',
  'event_category',
  'platform',
  'app_version',
  'device_model',
  'os_version',
  'page_path',
  'referrer',
  'session_id',
  'duration_ms',
  'client_ts',
] satisfies (keyof TrackingEvent)[];

export function trackingRoutes({ route, store: { trackedEvents, together } }: Context) {
  route.open('POST /tracking/events')<Done & { accepted: number }>(({ user, body }) => {
    const events = body.parts('events', MOST_AT_ONCE).map((event) => {
      const properties = event.part('properties').details();
      return { ...event.details(FIELDS), properties } as TrackingEvent;
    });
    const from = { user_id: user?.id ?? null, anonymous_id: body.text('anonymous_id') ?? '' };
    together(() => {
      // Who sent the events is stated once for the batch and spread last, so an event can't bring
      // a different user.
      for (const event of events) trackedEvents.add({ ...event, ...from });
    });
    return { success: true, accepted: events.length };
  });
}
