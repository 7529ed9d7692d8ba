import { store } from './platform/store';

export const ONBOARDED_KEY = 'onboardingCompleted';

export const hasCompletedOnboarding = () =>
  store.getItem(ONBOARDED_KEY).then(
    (kept) => kept === 'true',
    () => false,
  );
export const completeOnboarding = () => store.setItem(ONBOARDED_KEY, 'true');
