import type { StudyGroup, StudyTopic } from '@/lib/api/study-groups';
import type { Context } from '../context';

export function studyGroupRoutes({ route, groups }: Context) {
  route('GET /study-group/groups/mine')<StudyGroup[]>(({ user }) =>
    groups.groupsFor(user).filter(({ is_joined }) => is_joined),
  );
  route('GET /study-group/groups/discover')<StudyGroup[]>(({ user, query }) =>
    groups.groupsFor(user, query.text('category')).filter(({ is_joined }) => !is_joined),
  );
  route('POST /study-group/groups/{group_id}/join')<{ my_streak: number }>(({ user, params }) =>
    groups.join(user, params.group_id),
  );
  route('POST /study-group/groups/{group_id}/checkin')<{ my_streak: number }>(({ user, params }) =>
    groups.checkIn(user, params.group_id),
  );

  route('GET /study-group/topics/mine')<StudyTopic[]>(({ user }) =>
    groups.topicsFor(user).filter(({ is_subscribed }) => is_subscribed),
  );
  route('GET /study-group/topics/discover')<StudyTopic[]>(({ user, query }) =>
    groups.topicsFor(user, query.text('category')).filter(({ is_subscribed }) => !is_subscribed),
  );
  route('POST /study-group/topics/{topic_id}/subscribe')(({ user, params }) => {
    groups.subscribe(user, params.topic_id);
    return { success: true };
  });
}
