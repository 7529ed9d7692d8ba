import { call } from './call';
import { list, record } from './complete';

type Mark = number | boolean;
/** What happens on one day. */
export type ExamCalendarDay = {
  date: string;
  register_open?: Mark;
  register_close?: Mark;
  exam?: Mark;
  score?: Mark;
  other?: Mark;
};
/** A date of an exam; an episode of a channel comes as one too, with the ids below 0. */
export type ExamCalendarEvent = {
  milestone_id: number;
  series_id: number;
  series_code?: string;
  series_name: string;
  series_icon?: string | null;
  kind: string;
  season_label?: string | null;
  region?: string | null;
  is_confirmed?: boolean;
  note?: string | null;
  link?: string | null;
  /** The episode. */
  detail_id?: number | null;
  start_date?: string | null;
};
export type ExamSeries = { id: number; is_followed?: boolean };

/** "standardized", "recruitment" or "followed"; several are joined by commas. */
type Include = { include?: string };

export const examCalendarApi = {
  month: call('GET /exam-calendar/month', {
    answer: record<{ days: ExamCalendarDay[] }>({ days: list() }),
  })<
    { days: ExamCalendarDay[] },
    Include & { year: number; month: number; audience_tier?: string; region?: string }
  >,
  day: call('GET /exam-calendar/day', {
    answer: record<{ events: ExamCalendarEvent[] }>({ events: list() }),
  })<{ events: ExamCalendarEvent[] }, Include & { date: string }>,
  upcoming: call('GET /exam-calendar/standardized/upcoming')<
    ExamCalendarEvent[],
    { days?: number; only_followed?: boolean; limit?: number }
  >,
  series: call('GET /exam-calendar/standardized/series')<
    ExamSeries[],
    { audience_tier?: string; category?: string }
  >,
  follow: call('POST /exam-calendar/standardized/follow/{series_id}')<unknown>,
  unfollow: call('DELETE /exam-calendar/standardized/follow/{series_id}')<unknown>,
};
