/*
 * Serves the exam categories to choose from and takes in a user's choice and self-description; a
 * field missing from the body is passed on as an empty string, not refused.
 */
import type { Context } from '../context';
import { CHOICES } from '../home/newcomers';

export function onboardingRoutes({ route, store, newcomers }: Context) {
  route.open('GET /onboarding/config')<{ config: unknown }>(() => ({
    config: { examCategories: CHOICES },
  }));
  route('POST /onboarding/profile')(({ user, body }) => {
    newcomers.choose(user, body.text('exam_category') ?? '');
    return { success: true };
  });
  route('PUT /agent/persona')(({ user, body }) => {
    store.users.change(user.id, { identity_summary: body.text('identity_summary') ?? '' });
    return { success: true };
  });
}
