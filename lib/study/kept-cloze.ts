import type { ClozeItem } from '@/lib/api/study-items';
import { openVisit } from '@/lib/platform/visit';
import { beginClock, studyTime } from './clock';
import type { ClozeRound } from './cloze';

type Kept = Omit<ClozeRound, 'items' | 'clock'> & {
  learnerId: number | null;
  contentId: number;
  /** Until the learner did something last, in milliseconds. */
  took: number;
};

/** Keeps the round on a page for its reload. */
export function keptCloze(learnerId: number | null, contentId: number) {
  let visit: ReturnType<typeof openVisit<Kept>> | undefined;
  return {
    find(items: ClozeItem[]): ClozeRound | undefined {
      const { kept } = openVisit<Kept>();
      if (kept?.learnerId !== learnerId || kept.contentId !== contentId || kept.place >= items.length) return;
      const { learnerId: _, contentId: __, took, ...round } = kept;
      return { ...round, items, clock: beginClock(studyTime(), took) };
    },
    keep({ items: _, clock, ...round }: ClozeRound) {
      // Only by now is the page surely under its own address.
      visit ??= openVisit<Kept>();
      visit.keep({ ...round, learnerId, contentId, took: clock.took });
    },
  };
}
