import { later } from '@/components/ui';

/** Shows its page at once, and lets it be swiped as soon as the gestures are there. */
export const SwipeContainer = later(
  async () => ({ default: (await import('@/components/gestures')).SwipePages }),
  ({ children }) => children,
);
