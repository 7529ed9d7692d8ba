import { onboardingApi } from './api/account';
import { ApiError, isRefusal, SIGN_IN_AGAIN } from './api/error';
import { getCurrentUserId } from './api/session';
import { homeFeed } from './home/feed';
import { reloadShown } from './load';
import { storage } from './platform/storage';

export const KEPT_CHOICE = 'start_choice_v1:';

/** What a learner prepares for, as they chose it at the start. */
type Choice = { exam_category: string; label: string; onboarding_time: string };

async function send(learnerId: number, { label, ...profile }: Choice) {
  if ((await getCurrentUserId()) !== learnerId) throw new ApiError(SIGN_IN_AGAIN, 401);
  const forget = () => storage.removeItem(KEPT_CHOICE + learnerId);
  try {
    await Promise.all([
      onboardingApi.savePersona({ identity_summary: label }),
      onboardingApi.saveProfile({ ...profile, onboarding_completed: true }),
    ]);
    await forget();
  } catch (error) {
    if (isRefusal(error)) await forget();
    throw error;
  }
}

/** Sends the choice. It stays on the device until the server has it, for nobody is asked again. */
export async function keepChoice(learnerId: number, choice: Choice) {
  await storage.setItem(KEPT_CHOICE + learnerId, JSON.stringify(choice)).catch(() => {});
  await send(learnerId, choice);
}

/** Sends a choice that didn't arrive. What it brings comes to home. */
export async function deliverKeptChoice(learnerId: number) {
  const kept = await storage.getItem(KEPT_CHOICE + learnerId);
  if (!kept) return;
  await send(learnerId, JSON.parse(kept));
  reloadShown(homeFeed);
}
