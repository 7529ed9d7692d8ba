/*
 * Declares the calls for sending feedback, reading it back with its replies, checking a feature
 * and chatting with the feedback assistant. The two reads are wrapped in `orElse`, with an empty
 * page and null to fall back on; submitting and checking a feature have no such value.
 */
import { assistantAt } from './assistant';
import { call, EMPTY_PAGE, orElse, type Page, page, pick } from './call';
import { LONG_TIMEOUT } from './http';

export type FeedbackSubmission = {
  category: string;
  content: string;
  contact: string;
  source?: string;
  device_info?: string;
  app_version?: string;
  /** What a report is about, and why. */
  target_type?: string;
  target_id?: string;
  reason_code?: string;
};
export type FeedbackItem = {
  id: number;
  category: string;
  content: string;
  contact?: string | null;
  source?: string | null;
  /** "replied", or still waiting. */
  status?: string;
  official_reply?: string | null;
  replied_at?: string | null;
  created_at: string;
};

/**
 * `getList` lets a caller choose only `page` by its type, so `page_size` stays 20 and page 2
 * starts at the 21st entry.
 */
export const feedbackApi = {
  submit: call('POST /feedback/submit')<unknown, FeedbackSubmission>,
  getList: orElse(
    'feedbackApi.getList',
    EMPTY_PAGE,
    call('GET /feedback/list', { defaults: { page: 1, page_size: 20 }, answer: page<FeedbackItem>() })<
      Page<FeedbackItem>,
      { page?: number }
    >,
  ),
  getDetail: orElse(
    'feedbackApi.getDetail',
    null,
    pick('item', null, call('GET /feedback/{feedback_id}')<{ item: FeedbackItem | null }>),
  ),
  checkFeature: call('POST /feedback/check-feature', { timeout: LONG_TIMEOUT })<unknown, { query: string }>,
  chatStream: assistantAt('POST /feedback/assistant/chat/stream'),
};
