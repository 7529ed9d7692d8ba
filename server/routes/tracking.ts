import type { TrackingEvent } from '@/lib/tracking/core';
import type { Context } from '../context';
import { refuse } from '../refusal';
import type { Done } from '../route';

const MOST_AT_ONCE = 50;

export function trackingRoutes({ route, store: { trackedEvents, together } }: Context) {
  route.open('POST /tracking/events')<Done & { accepted: number }>(({ user, body }) => {
    const events = body.parts('events').map(({ values }) => values as TrackingEvent);
    if (events.length > MOST_AT_ONCE) refuse(400, `一次最多 ${MOST_AT_ONCE} 个事件`);
    const from = { user_id: user?.id ?? null, anonymous_id: body.text('anonymous_id') ?? '' };
    together(() => {
      for (const event of events) trackedEvents.add({ ...event, ...from });
    });
    return { success: true, accepted: events.length };
  });
}
