import type { StudyTopic } from '@/lib/api/study-groups';
import type { Records, Stored } from '../records';

export type Group = Stored & {
  name: string;
  icon: string;
  description: string;
  category: string;
  member_limit: number;
};
export type Member = Stored & { group_id: number; user_id: number };
/** Somebody was there on that day; each day counts once. */
export type Checkin = Stored & { group_id: number; user_id: number; day: string };

/** Things to study that belong together. */
export type Topic = Stored &
  Required<
    Pick<
      StudyTopic,
      | 'title'
      | 'icon'
      | 'description'
      | 'category'
      | 'difficulty'
      | 'creator_type'
      | 'tags'
      | 'resources'
      | 'estimated_hours'
    >
  >;
export type TopicSubscription = Stored & { topic_id: number; user_id: number };

export const groupCollections = ({ collection }: Records) => ({
  groups: collection<Group>('study_groups'),
  members: collection<Member>('group_members', ['group_id', 'user_id'], 'user_id'),
  checkins: collection<Checkin>('group_checkins', ['group_id', 'day'], ['group_id', 'user_id']),
  topics: collection<Topic>('study_topics'),
  topicSubscriptions: collection<TopicSubscription>(
    'topic_subscriptions',
    ['topic_id', 'user_id'],
    'user_id',
  ),
});
