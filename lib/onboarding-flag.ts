/*
 * Keeps in storage whether onboarding is done; a failed read counts as not done.
 */
import { storage } from './platform/storage';

export const ONBOARDED_KEY = 'onboardingCompleted';

export const hasCompletedOnboarding = () =>
  storage.getItem(ONBOARDED_KEY).then(
    (kept) => kept === 'true',
    () => false,
  );
export const completeOnboarding = () => storage.setItem(ONBOARDED_KEY, 'true');
