/*
 * Declares what the home page shows and the calls that fetch it: the learning feed,
 * recommendations, recent files and suggestions. Both kinds of recommendations, for learners and
 * for guests, share one reading and one set of limits. Most reads hand `orElse` a fallback, an
 * empty one for lists and null for single objects, while making a new suggestion has none.
 */
import { call, EMPTY_PAGE, orElse, type Page, page, pick } from './call';
import { type Channel, channelRecord } from './channels';
import { list, record } from './complete';
import type { Course } from './courses';
import type { ContentItem, StudyFolder } from './library';
import type { QuestionBank } from './question-banks';
import type { StudyPlanSummary } from './study-plans';

/**
 * A check of `kind` narrows `data` with it: once `kind` is 'course', `data` is a `Course`. A new
 * kind needs its own line in the union below.
 */
type Entry<Kind, Data> = { kind: Kind; id: number; title: string; sorted_at?: string | null; data: Data };
type PractisedBank = QuestionBank & {
  last_practiced_at?: string | null;
  last_question_index?: number | null;
  is_unfinished?: boolean;
};
/** What the learner learns with, whatever it is. */
export type HomeLearningFeedItem =
  | Entry<'course', Course>
  | Entry<'question_bank', PractisedBank>
  | Entry<'material' | 'ai_created', ContentItem>
  | Entry<'channel', Channel>
  | Entry<'folder', StudyFolder>
  | Entry<'plan_board', StudyPlanSummary>;

export type RecommendedMaterialFolder = Pick<StudyFolder, 'id' | 'title' | 'share_token' | 'fork_count'>;
export type HomeRecommendations = {
  courses: Course[];
  question_banks: QuestionBank[];
  channels: Channel[];
  material_folders: RecommendedMaterialFolder[];
  /** Only for guests. */
  headline?: string | null;
  subline?: string | null;
};
/**
 * No defaults are set for these in the calls below, so a limit that the caller leaves out isn't
 * filled in here.
 */
type Limits = {
  course_limit?: number;
  qb_limit?: number;
  channel_limit?: number;
  material_folder_limit?: number;
};

export type SuggestionFeedItem = {
  id: number;
  category: string;
  caption?: string | null;
  source?: string | null;
  text: string;
  content?: string | null;
  priority?: number;
  is_read?: boolean;
  home_view_count?: number;
  created_at: string;
  /**
   * The type ties no field to a `kind`: an action of kind 'open_content' may still come without
   * `content_id`. Whoever acts on it has to check for the field first.
   */
  meta?: {
    action?: {
      kind: 'open_content' | 'navigate' | 'open_node';
      content_id?: number;
      content_kind?: string;
      title?: string;
      /** A path of the app, which may carry a query. */
      route?: string;
      params?: Record<string, string>;
      node_id?: number;
    };
    target?: { id?: number };
  } | null;
};

/**
 * One page of up to 200 entries unless the caller asks for another `limit`; no range is set for it
 * here.
 */
export const getHomeLearningFeed = orElse(
  'getHomeLearningFeed',
  EMPTY_PAGE,
  call('GET /learning/home/feed', { answer: page<HomeLearningFeedItem>(), defaults: { limit: 200 } })<
    Page<HomeLearningFeedItem>,
    { limit?: number }
  >,
);
/**
 * Only channels have a reading for their items; the other lists are given none. `headline` and
 * `subline` aren't named because they may be absent.
 */
const recommendations = record<HomeRecommendations>({
  courses: list(),
  question_banks: list(),
  channels: list(channelRecord),
  material_folders: list(),
});
/**
 * The fallback is null and not a record of empty lists, so "nothing to recommend" stays distinct
 * from "no answer".
 */
export const getHomeOnboardingRecommendations = orElse(
  'getHomeOnboardingRecommendations',
  null,
  call('GET /learning/home/onboarding-recommendations', { answer: recommendations })<
    HomeRecommendations,
    Limits
  >,
);
export const getGuestHomeRecommendations = orElse(
  'getGuestHomeRecommendations',
  null,
  call('GET /learning/home/guest-recommendations', { answer: recommendations })<HomeRecommendations, Limits>,
);

/** What was made for the learner, wherever it is filed. */
export const getRecentFiles = orElse(
  'getRecentFiles',
  [],
  call('GET /study/cloud/files', {
    defaults: { source_type: 'ai_generate', include_in_folder: true, limit: 4 },
  })<ContentItem[], { limit?: number }>,
);
export const getSourceMaterials = orElse(
  'getSourceMaterials',
  [],
  call('GET /study/cloud/source-materials', { defaults: { limit: 50 } })<ContentItem[], { limit?: number }>,
);
/**
 * Typed `unknown`, so callers must check the shape before they read a field.
 */
export const getMyStorageStats = orElse('getMyStorageStats', null, call('GET /users/me/storage')<unknown>);

/**
 * Without a fallback, unlike the reads above: whoever asks for a new text must handle the failure.
 */
export const generateStudySuggestion = call('POST /users/me/study-suggestions/generate')<{ text: string }>;
/** Without `bump_view`, the suggestions don't count as seen. */
export const listHomeSuggestionFeed = pick(
  'items',
  [],
  call('GET /home/suggestion-feed', {
    defaults: { limit: 5, bump_view: true },
    within: { limit: [1, 20] },
  })<{ items: SuggestionFeedItem[] }, { limit?: number; bump_view?: boolean }>,
);
