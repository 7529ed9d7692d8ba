import { store } from './platform/store';

const KEY = 'onboardingCompleted';

export const hasCompletedOnboarding = () =>
  store.getItem(KEY).then(
    (kept) => kept === 'true',
    () => false,
  );
export const completeOnboarding = () => store.setItem(KEY, 'true');
