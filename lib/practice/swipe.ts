export type SwipeDirection = 'prev' | 'next';
type Ways = Record<SwipeDirection, boolean>;

const BLOCKED_DAMPING = 0.18;
const COMMIT_DISTANCE_RATIO = 0.25;
/** Points a second. */
const COMMIT_VELOCITY = 700;

/** How far the page moves for a finger that has moved by `dx`: at either end of the round it barely gives way. */
export function pageOffset(dx: number, ways: Ways) {
  'worklet';
  return ways[dx > 0 ? 'prev' : 'next'] ? dx : dx * BLOCKED_DAMPING;
}

/**
 * Where a finger that lets go sends the page, if anywhere: far enough counts, and so does fast enough. Who has
 * dragged far to the left and flicks back means the question before. The speed of a short flick is a guess that
 * can have the wrong sign, so that it never sends the page the other way.
 */
export function swipeDirection(dx: number, velocity: number, width: number, ways: Ways) {
  'worklet';
  const far = (width || 1) * COMMIT_DISTANCE_RATIO;
  const flicksBack = dx < -far && velocity > COMMIT_VELOCITY;
  if (ways.prev && (dx > far || (dx > 0 && velocity > COMMIT_VELOCITY) || flicksBack)) return 'prev';
  if (ways.next && !flicksBack && (dx < -far || (dx < 0 && velocity < -COMMIT_VELOCITY))) return 'next';
  return null;
}
