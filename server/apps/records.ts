import type { Records, Stored } from '../records';

/** A learner's word on an app: it stands among theirs, or no longer does. */
export type AppChoice = Stored & { user_id: number; app_id: number; is_installed: boolean };

export const appCollections = ({ collection }: Records) => ({
  appChoices: collection<AppChoice>('app_choices', 'user_id'),
});
