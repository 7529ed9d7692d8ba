import { clearAuthState, getAccessToken } from './api/session';

/**
 * Signs the person out. What memory holds of them goes with it: each store names that to `forgetWithPerson`.
 * Fails when the device would still be signed in at the next start.
 */
export async function signOut() {
  await clearAuthState();
  if (await getAccessToken()) throw new Error('the access token is still stored');
}
