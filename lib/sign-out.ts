import { clearAuthState, getAccessToken, getCurrentUserId } from './api/session';
import { claimDrafts } from './feedback/draft';

/**
 * Signs the person out. What memory holds of them goes with it: each store names that to `forgetWithPerson`.
 * Fails when the device would still be signed in at the next start.
 */
export async function signOut() {
  // What they began before signing in is theirs, and waits for nobody else.
  await claimDrafts(await getCurrentUserId());
  await clearAuthState();
  if (await getAccessToken()) throw new Error('the access token is still stored');
}
