import type { SuggestionFeedItem } from '@/lib/api/home';
import { now } from '../clock';
import type { Records, Stored } from '../records';

/** Something that a learner could do next, for as long as there is reason to. */
export type Suggestion = Stored & {
  user_id: number;
  /** What it is about; a learner has one of each. */
  topic: string;
  category: SuggestionFeedItem['category'];
  text: string;
  meta: NonNullable<SuggestionFeedItem['meta']>;
  home_view_count: number;
  created_at: string;
};

/** What whoever chooses this at the start begins with, in a copy of their own. */
export type Starter = Stored & {
  exam_category: string;
  kind: 'course' | 'question_bank';
  target_id: number;
};

export const homeCollections = ({ collection }: Records) => ({
  suggestions: collection<Suggestion>('suggestions', 'user_id').with({ home_view_count: 0, created_at: now }),
  starters: collection<Starter>('starters', 'exam_category'),
});
