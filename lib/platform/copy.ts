import { setStringAsync } from 'expo-clipboard';

/** Puts a text where the learner can paste it from. Answers whether that worked. */
export const copyText = (text: string) => setStringAsync(text).catch(() => false);
