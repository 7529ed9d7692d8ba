/*
 * Lists news, 20 at a time unless told otherwise and typed `unknown` so that callers must narrow
 * it, and gets one article by id.
 */
import { call } from './call';

export type NewsArticle = {
  id: number;
  title: string;
  cover_url?: string | null;
  category?: string | null;
  author_name?: string | null;
  read_count?: number;
  summary?: string | null;
  content?: string | null;
  content_format?: 'markdown' | 'html';
};

export const newsApi = {
  listNews: call('GET /news', { defaults: { limit: 20 } })<
    unknown,
    { limit?: number; offset?: number; category?: string }
  >,
  getNews: call('GET /news/{news_id}')<NewsArticle>,
};
