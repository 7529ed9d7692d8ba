import { type PlatformRequest, voteFeatureRequest } from '@/lib/api/requests';
import { signedInFirst } from '@/lib/sign-in/signed-in-first';
import { useBusy } from '@/lib/use-busy';

type Votes = Pick<PlatformRequest, 'is_voted' | 'vote_count'>;

/** Gives the learner's vote to a request, or takes it back: shown at once, and undone when the server won't have it. */
export function useVote({ id, is_voted, vote_count }: PlatformRequest, change: (votes: Votes) => unknown) {
  return useBusy(
    async () => {
      if (!(await signedInFirst('需要登录', '登录后即可为诉求投票。'))) return;
      const voted = { is_voted: !is_voted, vote_count: vote_count + (is_voted ? -1 : 1) };
      change(voted);
      try {
        const now = await voteFeatureRequest.orThrow({ request_id: id, is_voted: !is_voted });
        change({
          is_voted: now.is_voted ?? voted.is_voted,
          vote_count: now.vote_count ?? voted.vote_count,
        });
      } catch (error) {
        change({ is_voted, vote_count });
        throw error;
      }
    },
    { failed: '操作失败', otherwise: '请稍后重试' },
  );
}
