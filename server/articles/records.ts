import type { SubscriptionContent } from '@/lib/api/subscriptions';
import type { Records, Stored } from '../records';

/** What was collected from a source outside, with what is said of it here. */
export type Article = Stored &
  Required<
    Pick<
      SubscriptionContent,
      | 'title'
      | 'url'
      | 'summary'
      | 'source_name'
      | 'published_at'
      | 'word_count'
      | 'read_time_minutes'
      | 'ai_category'
      | 'ai_importance'
      | 'ai_summary'
      | 'ai_tags'
    >
  >;
export type ArticleState = Stored & {
  user_id: number;
  article_id: number;
  is_read: boolean;
  is_starred: boolean;
};

export const articleCollections = ({ collection }: Records) => ({
  articles: collection<Article>('articles'),
  articleStates: collection<ArticleState>('article_states', ['user_id', 'article_id']).with({
    is_read: false,
    is_starred: false,
  }),
});
