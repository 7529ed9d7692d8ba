import { setAudioModeAsync } from 'expo-audio';

/** What the learner listens to beside it goes on: nothing would tell it to begin again. */
export const playInSilentMode = () =>
  setAudioModeAsync({ playsInSilentMode: true, interruptionMode: 'mixWithOthers' });
