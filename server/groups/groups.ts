import type { StudyGroup, StudyTopic } from '@/lib/api/study-groups';
import { inChina } from '../china-time';
import { daysAgo } from '../clock';
import { gone, refuse } from '../refusal';
import type { Shown } from '../shown';
import type { Store, User } from '../store';
import type { Group, Topic } from './records';

export type Groups = ReturnType<typeof openGroups>;

const dayBefore = (days: number) => inChina(daysAgo(days)).day;

/** How many days in a row up to today; today may still be to come. */
function streakOf(days: Set<string>) {
  const first = days.has(dayBefore(0)) ? 0 : 1;
  let length = 0;
  while (days.has(dayBefore(first + length))) length++;
  return length;
}

/** Who studies with whom, and what there is to follow. */
export function openGroups({ groups, members, checkins, topics, topicSubscriptions, together }: Store) {
  const today = () => dayBefore(0);
  const daysOf = (fields: { group_id: number; user_id?: number }) =>
    new Set(checkins.where(fields).map(({ day }) => day));

  function shownGroup(user: User, { id, ...group }: Group): Shown<StudyGroup> {
    const own = daysOf({ group_id: id, user_id: user.id });
    return {
      id,
      ...group,
      member_count: members.count({ group_id: id }),
      today_checkin_count: checkins.count({ group_id: id, day: today() }),
      streak_days: streakOf(daysOf({ group_id: id })),
      my_streak: streakOf(own),
      my_checked_today: own.has(today()),
      is_joined: Boolean(members.first({ group_id: id, user_id: user.id })),
    };
  }
  const shownTopic = (user: User, { id, ...topic }: Topic): Shown<StudyTopic> => ({
    id,
    ...topic,
    total_items: topic.resources.reduce((sum, { count }) => sum + count, 0),
    subscriber_count: topicSubscriptions.count({ topic_id: id }),
    is_subscribed: Boolean(topicSubscriptions.first({ topic_id: id, user_id: user.id })),
  });

  return {
    groupsFor: (user: User, category?: string) =>
      groups.where({ category }).map((group) => shownGroup(user, group)),
    topicsFor: (user: User, category?: string) =>
      topics.where({ category }).map((topic) => shownTopic(user, topic)),

    join: (user: User, group_id: number) =>
      together(() => {
        const group = groups.get(group_id) ?? gone('小组不存在');
        if (!members.first({ group_id, user_id: user.id })) {
          if (members.count({ group_id }) >= group.member_limit) refuse(409, '小组已满');
          members.add({ group_id, user_id: user.id });
        }
        return { my_streak: streakOf(daysOf({ group_id, user_id: user.id })) };
      }),
    checkIn(user: User, group_id: number) {
      const own = { group_id, user_id: user.id };
      if (!members.first(own)) gone('还没有加入这个小组');
      const now = { ...own, day: today() };
      if (!checkins.first(now)) checkins.add(now);
      return { my_streak: streakOf(daysOf(own)) };
    },
    subscribe(user: User, topic_id: number) {
      if (!topics.get(topic_id)) gone('专题不存在');
      const own = { topic_id, user_id: user.id };
      if (!topicSubscriptions.first(own)) topicSubscriptions.add(own);
    },
  };
}
