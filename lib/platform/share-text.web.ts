import { setStringAsync } from 'expo-clipboard';
import { toast } from './toast';

/** Browsers without a share sheet get the text to paste. */
export async function shareText(text: string) {
  if (navigator.share)
    return navigator.share({ text }).catch((error) => {
      // Turning away from the sheet is no failure.
      if (error?.name !== 'AbortError') throw error;
    });
  await setStringAsync(text);
  toast('已复制，去粘贴给好友吧');
}
