import { now } from '../clock';
import type { Records, Stored } from '../records';

/** A short address for something that a learner handed on. */
export type ShareLink = Stored & {
  user_id: number;
  code: string;
  kind: string;
  target_id: number;
  created_at: string;
};

export const sharingCollections = ({ collection }: Records) => ({
  shareLinks: collection<ShareLink>('share_links', 'code', ['user_id', 'kind', 'target_id']).with({
    created_at: now,
  }),
});
