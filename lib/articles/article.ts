import { articleRecord, type SubscriptionContent } from '@/lib/api/subscriptions';
import { logger } from '@/lib/logger';

/** The article that came with the address, if one did. */
export function snapshotIn(data: string): SubscriptionContent | null {
  if (!data) return null;
  try {
    const sent = JSON.parse(data);
    return sent && typeof sent === 'object' ? articleRecord(sent) : null;
  } catch (error) {
    logger.warn('subscription-detail 解析快照失败', error);
    return null;
  }
}

const COLORS = ['#3b82f6', '#8b5cf6', '#10b981', '#f59e0b', '#ec4899', '#0ea5e9', '#ef4444', '#f97316'];

/** The same colour for the same source wherever it is shown. Only the shift wraps at 32 bits. */
export function hashColor(name: string) {
  let hash = 0;
  for (let place = 0; place < name.length; place++) hash = name.charCodeAt(place) + ((hash << 5) - hash);
  return COLORS[Math.abs(hash) % COLORS.length];
}
