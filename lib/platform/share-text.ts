import { Share } from 'react-native';

/** Hands a text to whichever app the learner picks. */
export const shareText = async (text: string) => {
  await Share.share({ message: text });
};
