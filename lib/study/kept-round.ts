import { loadable } from '@/lib/api/loadable';
import { formatDateKeyLocal } from '@/lib/days';
import { logger } from '@/lib/logger';
import { storage } from '@/lib/platform/storage';
import { openVisit } from '@/lib/platform/visit';

/** Whose round it is, and of what. */
type RoundOf = { learnerId: number | null; contentId: number; groupId?: number | null };

const LEFT = 'left_round_v1:';
const today = () => formatDateKeyLocal(new Date());
const keyOf = ({ learnerId, contentId, groupId }: RoundOf) =>
  [LEFT + today(), learnerId, contentId, groupId ?? ''].join(':');

/** What the learner has left unfinished today. On another day other cards have their turn. */
export const leftRound = loadable('a round that was left', async (of: RoundOf) => {
  const keys = await storage.getAllKeys().catch(() => []);
  const old = keys.filter((key) => key.startsWith(LEFT) && !key.startsWith(LEFT + today()));
  if (old.length) await storage.multiRemove(old);
  return { round: JSON.parse((await storage.getItem(keyOf(of)).catch(() => null)) ?? 'null') as unknown };
});

/** Keeps the round on a page for its reload, and for whoever leaves it and comes back on the same day. */
export function keepRound<Kept>(of: RoundOf) {
  type Begun = { day: string; round: Kept };
  let visit: ReturnType<typeof openVisit<Begun | null>> | undefined;
  let last: Kept | null = null;
  const quietly = (work: Promise<unknown>) =>
    work.catch((error) => logger.error('[keepRound] 本地记录失败', error));
  return {
    /** What was on the page before it was loaded anew, or else was `left`: nobody else goes on with that. */
    find(left: unknown): Kept | null {
      const earlier = openVisit<Begun | null>('round');
      const isOfPage = earlier.kept?.day === today();
      if (isOfPage) visit = earlier;
      quietly(storage.removeItem(keyOf(of)));
      last = (isOfPage && earlier.kept?.round) || (left as Kept | null);
      return last;
    },
    keep(round: Kept) {
      // Only by now is the page surely under its own address.
      visit ??= openVisit<Begun | null>('round');
      visit.keep({ day: today(), round });
      last = round;
    },
    leave(isOver: boolean) {
      visit?.keep(null);
      if (last && !isOver) quietly(storage.setItem(keyOf(of), JSON.stringify(last)));
    },
  };
}
