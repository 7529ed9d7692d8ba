import type { PlatformRequest } from '@/lib/api/requests';
import { now } from '../clock';
import type { Records, Stored } from '../records';

/** A wish for content or a feature. */
export type BoardRequest = Stored &
  Pick<PlatformRequest, 'title' | 'category' | 'status' | 'created_at'> & {
    user_id: number;
    description: string;
    /** Others see it, and can vote for it. */
    is_public: boolean;
    contact_note: string;
    /** What is public stands on the board once an operator has looked at it. */
    review: 'pending' | 'approved' | 'rejected';
    /** Why it was rejected. */
    review_note: string;
    /** It all in one sentence. */
    summary: string;
  };
export type RequestVote = Stored & { request_id: number; user_id: number };
export type RequestComment = Stored & {
  request_id: number;
  user_id: number;
  content: string;
  created_at: string;
};

export const requestCollections = ({ collection }: Records) => ({
  requests: collection<BoardRequest>('requests', 'user_id').with({
    description: '',
    category: 'general',
    status: 'open',
    is_public: true,
    contact_note: '',
    review: 'approved',
    review_note: '',
    summary: '',
    created_at: now,
  }),
  requestVotes: collection<RequestVote>('request_votes', ['request_id', 'user_id'], 'user_id'),
  requestComments: collection<RequestComment>('request_comments', 'request_id').with({ created_at: now }),
});
