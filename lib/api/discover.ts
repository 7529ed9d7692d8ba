/*
 * Declares the server calls for finding public content: category trees, a mixed feed, and courses
 * and question banks, from the whole market or from one user. `call` builds each from an endpoint,
 * in some cases with defaults and a reading for the answer. The lists of courses and banks and the
 * content tree are wrapped in `orElse` with a name and an empty value; the learning categories and
 * the feed are not.
 */
import { call, orElse, type Page, pick, rows } from './call';
import { list, type Reading, record } from './complete';
import type { Course } from './courses';
import type { QuestionBank } from './question-banks';

export type DiscoverCategory = {
  /** "__all__" stands for everything. */
  key: string;
  label: string;
  children?: DiscoverCategory[];
  /** What is public below it: in all, and by kind. */
  published_count?: number;
  published_counts?: { course?: number; bank?: number; channel?: number; material?: number };
};

/** Something public; which fields it has goes by its kind. */
export type DiscoverFeedItem = {
  /**
   * These kinds are not the keys of `published_counts`: "flashcard" and "folder" have no count of
   * their own there, and "material" is counted but is no kind here.
   */
  kind: 'course' | 'bank' | 'flashcard' | 'folder' | 'channel';
  id: number;
  title: string;
  description?: string | null;
  user_id?: number;
  creator_user_id?: number | null;
  author_user_id?: number | null;
  author_name?: string | null;
  author_avatar?: string | null;
  category?: string | null;
  category_name?: string | null;
  subcategory_name?: string | null;
  course_type?: string | null;
  learner_count?: number;
  lesson_unit_count?: number;
  node_count?: number;
  viewer_fork_course_id?: number | null;
  question_count?: number;
  /** Opens a deck or a folder. */
  share_token?: string | number | null;
  item_count?: number;
  fork_count?: number;
  channel_episode_count?: number;
  channel_subscriber_count?: number;
  channel_item_count?: number;
  channel_last_episode_at?: string | null;
  channel_is_owner?: boolean;
  created_at?: string | null;
  sort_at?: string | null;
};

type FeedFilter = { category_key?: string; kind?: string; offset?: number; limit?: number };
type CourseFilter = { limit?: number; offset?: number; category?: string; search?: string };
type BankFilter = {
  limit?: number;
  offset?: number;
  category_id?: number;
  subcategory_id?: number;
  keyword?: string;
};

export const getContentCategoriesTree = orElse(
  'getContentCategoriesTree',
  [],
  call('GET /content/categories', { defaults: { tree: 1 } })<unknown[], { discover_sidebar?: 1 }>,
);
/**
 * The arrow puts off the use of `category` until an answer is read. Written directly,
 * `list(category)` would touch the const inside its own initializer and throw a ReferenceError. As
 * the reading refers to itself, it covers children at every depth.
 */
const category: Reading<DiscoverCategory> = record<DiscoverCategory>({
  children: (sent) => list(category)(sent),
  published_counts: {},
});
export const getDiscoverLearningCategories = call('GET /learning/discover/categories', {
  answer: rows(category),
})<{
  items: DiscoverCategory[];
}>;
/**
 * Without a filter this asks for the first 20 items of all kinds; the next page starts at `offset:
 * 20`. `within` gives `limit` the range 1 to 80.
 */
export const getDiscoverLearningFeed = call('GET /learning/discover/feed', {
  answer: rows<DiscoverFeedItem>(),
  defaults: { category_key: '__all__', kind: 'all', offset: 0, limit: 20 },
  within: { limit: [1, 80] },
})<{ items: DiscoverFeedItem[]; has_more?: boolean }, FeedFilter>;

/**
 * `CourseFilter` has neither `status` nor `include_public`, so by the types a caller can narrow
 * the published courses but not ask for others.
 */
export const getMarketCourses = orElse(
  'getMarketCourses',
  [],
  call('GET /learning/courses', {
    user: 'address',
    defaults: { include_public: true, status: 'published', limit: 20 },
  })<Course[], CourseFilter>,
);
export const getMarketQuestionBanks = orElse(
  'getMarketQuestionBanks',
  { items: [] },
  call('GET /question-banks', {
    answer: rows<QuestionBank>(),
    defaults: { include_public: true, limit: 20 },
  })<{ items: QuestionBank[] }, BankFilter>,
);

export const getUserPublicCourses = orElse(
  'getUserPublicCourses',
  [],
  call('GET /discover/users/{id}/courses', { defaults: { limit: 50 } })<Course[]>,
);
/**
 * Shares its endpoint with `getMarketQuestionBanks`, but requires a creator and takes `items` out
 * of the page, so callers get a bare list instead of an object that holds one.
 */
export const getUserPublicQuestionBanks = orElse(
  'getUserPublicQuestionBanks',
  [],
  pick(
    'items',
    [],
    call('GET /question-banks', { defaults: { is_public: true, limit: 50 } })<
      Page<QuestionBank>,
      { creator_user_id: number }
    >,
  ),
);
