import { later } from '@/components/ui';

/** Shows the question at once, and lets it be swiped as soon as the gestures are there. */
export const PracticeSwipeContainer = later(
  async () => ({ default: (await import('@/components/gestures')).SwipePages }),
  ({ children }) => children,
);
