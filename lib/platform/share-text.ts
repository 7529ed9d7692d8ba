import { Share } from 'react-native';
import { showPhoneSheet } from './phone-sheet';

/** Hands a text to whichever app the learner picks. */
export const shareText = async (text: string) => {
  await showPhoneSheet(() => Share.share({ message: text }));
};
