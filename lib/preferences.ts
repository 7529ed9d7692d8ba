import { clearAllHidden } from './hidden-content';
import { storage } from './platform/storage';
import { KEPT_ROUNDS } from './practice/kept-rounds';
import { KEPT_CHOICE } from './start-choice';
import { KEPT_REPORTS } from './study/kept-reports';

const TOURS = ['home.onboardingTour.v1', 'course.onboardingTour.v1'];
/** Without these, clearing what is kept would sign the learner out. */
const STAYS = ['access_token', 'refresh_token', 'user_info', 'user_preferences', 'quorvel_device_id'];

/** What the server is still to get. */
const UNSENT = [KEPT_CHOICE, KEPT_ROUNDS, KEPT_REPORTS];

/** The first steps are shown once more. */
export const showToursAgain = () => storage.multiRemove(TOURS);

export async function clearKept() {
  const keys = await storage.getAllKeys();
  const stays = (key: string) =>
    STAYS.some((one) => key.endsWith(one)) || UNSENT.some((prefix) => key.startsWith(prefix));
  await storage.multiRemove(keys.filter((key) => !stays(key)));
  await clearAllHidden();
}
