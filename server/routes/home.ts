import type { Page } from '@/lib/api/call';
import type { HomeLearningFeedItem, HomeRecommendations, SuggestionFeedItem } from '@/lib/api/home';
import type { Context } from '../context';
import { without } from '../shown';

/** What the app opens on. */
export function homeRoutes({ route, feed, recommendations, suggestions }: Context) {
  route('GET /learning/home/feed')<Page<HomeLearningFeedItem>>(({ user, query, origin }) =>
    feed.of(user, origin, query.slice(200)),
  );
  route.open('GET /learning/home/guest-recommendations')<HomeRecommendations>(({ query, origin }) =>
    recommendations(null, query, origin),
  );
  route('GET /learning/home/onboarding-recommendations')<HomeRecommendations>(({ user, query, origin }) =>
    recommendations(user, query, origin),
  );
  route('GET /home/suggestion-feed')<{ items: SuggestionFeedItem[] }>(({ user, query }) => ({
    items: suggestions
      .of(user, { limit: query.slice(5).limit, isLook: query.flag('bump_view') ?? false })
      .map((suggestion) => without(suggestion, 'user_id', 'topic')),
  }));
}
