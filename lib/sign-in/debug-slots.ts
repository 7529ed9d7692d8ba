import { logger } from '@/lib/logger';
import type { UserInfo } from '@/lib/person';
import { type KeptSignIn, REFRESH_TOKEN_KEY, type SignInStores, secretsIn, TOKEN_KEY } from './kept';

export const DEV_AUTH_SLOT_PREFIX = 'dev_auth_slot_';

type DevAuthSlot = { access_token: string; refresh_token?: string; user: UserInfo };

/** Sign-ins put aside, so that whoever debugs can change between accounts. */
export function keepDebugSlots(stores: SignInStores, signIn: KeptSignIn) {
  const secrets = secretsIn(stores);
  const keyOf = (slot: number) => `${DEV_AUTH_SLOT_PREFIX}${slot}`;
  const tried = async (name: string, work: () => Promise<boolean>) => {
    try {
      return await work();
    } catch (error) {
      logger.error(`[API] ${name} 失败:`, error);
      return false;
    }
  };

  async function loadDevAuthSlot(slot: number): Promise<DevAuthSlot | null> {
    try {
      const kept = JSON.parse((await secrets.getItem(keyOf(slot))) ?? 'null');
      return kept?.access_token && kept.user ? kept : null;
    } catch {
      return null;
    }
  }

  return {
    loadDevAuthSlot,
    saveDevAuthSlot: (slot: number) =>
      tried('saveDevAuthSlot', async () => {
        const [access_token, refresh_token, user] = await Promise.all([
          signIn.getAccessToken(),
          signIn.getRefreshToken(),
          signIn.getUserInfo(),
        ]);
        if (!access_token || !user) return false;
        const kept = { access_token, refresh_token: refresh_token ?? undefined, user };
        await secrets.setItem(keyOf(slot), JSON.stringify(kept));
        return true;
      }),
    applyDevAuthSlot: (slot: number) =>
      tried('applyDevAuthSlot', async () => {
        const kept = await loadDevAuthSlot(slot);
        if (!kept) return false;
        await secrets.setItem(TOKEN_KEY, kept.access_token);
        if (kept.refresh_token) await secrets.setItem(REFRESH_TOKEN_KEY, kept.refresh_token);
        else await secrets.removeItem(REFRESH_TOKEN_KEY);
        await signIn.setUserInfo(kept.user);
        return true;
      }),
    clearDevAuthSlot: async (slot: number) => {
      await tried('clearDevAuthSlot', async () => {
        await secrets.removeItem(keyOf(slot));
        return true;
      });
    },
  };
}
