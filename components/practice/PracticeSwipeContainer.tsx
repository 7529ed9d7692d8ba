import { later } from '@/components/ui';

/** Shows the question at once, and lets it be swiped as soon as the gestures are there. */
export const PracticeSwipeContainer = later(
  () => import('./SwipePages'),
  ({ children }) => children,
);
