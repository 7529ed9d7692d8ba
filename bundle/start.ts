import { beginHome } from '@/lib/home/feed';
import { logger } from '@/lib/logger';
import { setPerson } from '@/lib/person';
import { isTokenExpired } from '@/lib/sign-in/token';

/**
 * What a browser knows of its learner before anything is drawn: the start route, which finds out where to go,
 * would only draw an empty page first.
 */
try {
  const { user_info: user, 'secure.access_token': token, onboardingCompleted } = localStorage;
  if (user && token && !isTokenExpired(token, 60)) {
    setPerson(JSON.parse(user));
    if (location.pathname === '/' && onboardingCompleted === 'true')
      history.replaceState(null, '', `/preview${location.search}`);
    if (location.pathname === '/preview') beginHome().catch(() => {});
  }
} catch (error) {
  logger.warn('[start] nothing is known ahead:', error);
}
