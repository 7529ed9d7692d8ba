import { ImpactFeedbackStyle, impactAsync } from 'expo-haptics';

/** A short tick under the finger; devices without one stay still. */
export const tick = () => {
  impactAsync(ImpactFeedbackStyle.Light).catch(() => {});
};
