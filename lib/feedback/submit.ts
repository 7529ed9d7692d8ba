import { type FeedbackSubmission, feedbackApi } from '@/lib/api/feedback';
import { isSignInEnded } from '@/lib/person';
import { signedInFirst } from '@/lib/sign-in/signed-in-first';

/**
 * Guests may write to the makers, too. But whose sign-in has ended signs in again first, or would never find the
 * answer. Tells whether it was sent.
 */
export async function submitFeedback(written: FeedbackSubmission) {
  try {
    if (!isSignInEnded()) {
      await feedbackApi.submit(written);
      return true;
    }
  } catch (error) {
    if (!isSignInEnded()) throw error;
  }
  await signedInFirst('登录已过期', '重新登录后再提交，才能收到回复。已写的内容会保留。');
  return false;
}
