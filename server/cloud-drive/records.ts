import type { Records, Stored } from '../records';

/** A netdisk that a learner has connected, and until when its authorisation lasts. */
export type DriveBinding = Stored & { user_id: number; baidu_username: string; until: string };

export const driveCollections = ({ collection }: Records) => ({
  driveBindings: collection<DriveBinding>('drive_bindings', 'user_id'),
});
