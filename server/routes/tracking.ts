import type { TrackingEvent } from '@/lib/tracking/core';
import type { Context } from '../context';
import { refuse } from '../route';

const MOST_AT_ONCE = 50;

export function trackingRoutes({ route, store: { trackedEvents, together } }: Context) {
  route.open('POST /tracking/events', ({ user, body }) => {
    const { events, anonymous_id = '' } = body;
    if (!Array.isArray(events) || events.length > MOST_AT_ONCE)
      refuse(400, `一次最多 ${MOST_AT_ONCE} 个事件`);
    const from = { user_id: user?.id ?? null, anonymous_id: String(anonymous_id) };
    together(() => {
      for (const event of events as TrackingEvent[]) trackedEvents.add({ ...event, ...from });
    });
    return { success: true, accepted: events.length };
  });
}
