/*
 * Describes study groups and study topics and binds their endpoints. The four list calls read
 * their answers through the records below, which hold defaults for counts; details and actions are
 * only typed, with no reader passed. None of the calls is wrapped in `orElse`, so no fallback
 * value stands in for a failure here.
 */
import { call } from './call';
import { list, record } from './complete';

export type StudyGroup = {
  id: number;
  name: string;
  icon?: string | null;
  description?: string | null;
  category?: string | null;
  member_count: number;
  member_limit?: number;
  today_checkin_count: number;
  streak_days: number;
  my_streak?: number | null;
  my_checked_today?: boolean;
  is_joined?: boolean;
};
/**
 * `resources` and the two counts are required because the `topic` reader has a default for them.
 * `getTopicDetail` passes no such reader, so there they rest on what the server sends.
 */
export type StudyTopic = {
  id: number;
  title: string;
  icon?: string | null;
  type?: string | null;
  difficulty?: 'beginner' | 'intermediate' | 'advanced' | null;
  description?: string | null;
  category?: string | null;
  tags?: string[] | null;
  subscriber_count: number;
  last_study_at?: string | null;
  total_items: number;
  resources: { type: string; count: number }[];
  estimated_hours?: number;
  creator_type?: 'ai' | 'official' | 'user' | null;
  is_subscribed?: boolean;
};
/**
 * Shared by joining and checking in. The number is required here, while in `StudyGroup` it may be
 * missing or null.
 */
type Streak = { my_streak: number };
type Found = { category?: string; limit?: number };

/**
 * Only the required counts have a 0. `my_streak` and `member_limit` are left out, so a missing one
 * isn't declared to be 0.
 */
const group = record<StudyGroup>({ member_count: 0, today_checkin_count: 0, streak_days: 0 });
const resource = record<{ type: string; count: number }>({ count: 0 });
/**
 * `list(resource)` runs while the module loads, so `resource` has to be declared above this line.
 */
const topic = record<StudyTopic>({ subscriber_count: 0, total_items: 0, resources: list(resource) });
const ofAll = { all: { category: '全部' } };

export const studyGroupApi = {
  getMyGroups: call('GET /study-group/groups/mine', { answer: list(group) })<StudyGroup[]>,
  getDiscoverGroups: call('GET /study-group/groups/discover', { ...ofAll, answer: list(group) })<
    StudyGroup[],
    Found
  >,
  getGroupDetail: call('GET /study-group/groups/{group_id}')<StudyGroup>,
  joinGroup: call('POST /study-group/groups/{group_id}/join')<Streak>,
  leaveGroup: call('POST /study-group/groups/{group_id}/leave')<unknown>,
  checkinGroup: call('POST /study-group/groups/{group_id}/checkin')<Streak>,
  getMyTopics: call('GET /study-group/topics/mine', { answer: list(topic) })<StudyTopic[]>,
  getDiscoverTopics: call('GET /study-group/topics/discover', { ...ofAll, answer: list(topic) })<
    StudyTopic[],
    Found
  >,
  getTopicDetail: call('GET /study-group/topics/{topic_id}')<StudyTopic>,
  subscribeTopic: call('POST /study-group/topics/{topic_id}/subscribe')<unknown>,
  unsubscribeTopic: call('POST /study-group/topics/{topic_id}/unsubscribe')<unknown>,
};
