import type { ChangelogItem } from '@/lib/api/changelog';
import type { NewsArticle } from '@/lib/api/news';
import type { TrackingEvent } from '@/lib/tracking/core';
import { now } from '../clock';
import type { Records, Stored } from '../records';

export type Release = Stored &
  Pick<ChangelogItem, 'entry_type' | 'title' | 'version_tag' | 'body' | 'bullets'> & { published_at: string };

/** How far a learner has read the release notes. */
export type ReadMark = Stored & { user_id: number; last_read_id: number };

export type HelpCategory = Stored & {
  parent_id: number | null;
  slug: string;
  name: string;
  icon: string;
  description: string;
};

export type HelpArticle = Stored & {
  category_id: number;
  slug: string;
  icon: string;
  title: string;
  summary: string;
  /** Markdown. */
  content: string;
  tags: string[];
  /** Questions that it answers, as learners ask them. */
  words: string[];
  is_featured: boolean;
  view_count: number;
  updated_at: string;
};

export type Feedback = Stored & {
  /** Null for a guest's, which nobody can read again. */
  user_id: number | null;
  category: string;
  content: string;
  contact: string;
  source: string;
  device_info: string;
  app_version: string;
  /** What a report is about, and why. */
  target_type?: string;
  target_id?: string;
  reason_code?: string;
  status: 'pending' | 'replied';
  official_reply: string;
  replied_at: string | null;
  created_at: string;
};

export type TrackedEvent = Stored & TrackingEvent & { user_id: number | null; anonymous_id: string };

/** An article of the makers'. */
export type News = Stored &
  Required<
    Pick<NewsArticle, 'title' | 'category' | 'author_name' | 'summary' | 'content' | 'content_format'>
  > & {
    cover_url: string | null;
    read_count: number;
  };

export const supportCollections = ({ collection }: Records) => ({
  releases: collection<Release>('releases'),
  readMarks: collection<ReadMark>('read_marks', 'user_id'),
  helpCategories: collection<HelpCategory>('help_categories', 'slug'),
  helpArticles: collection<HelpArticle>('help_articles', 'slug', 'category_id').with({ words: [] }),
  feedback: collection<Feedback>('feedback', 'user_id').with({
    user_id: null,
    category: 'other',
    contact: '',
    source: '',
    device_info: '',
    app_version: '',
    status: 'pending',
    official_reply: '',
    replied_at: null,
    created_at: now,
  }),
  trackedEvents: collection<TrackedEvent>('tracked_events'),
  news: collection<News>('news').with({ cover_url: null, read_count: 0 }),
});
