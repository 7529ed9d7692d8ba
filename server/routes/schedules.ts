import type { ScheduleEntry } from '@/lib/api/schedules';
import { alsoChanged } from '@/lib/calendar/times';
import type { Context } from '../context';
import { refuse } from '../refusal';
import type { Schedule } from '../schedules/records';
import { dayIn, pageOf, today } from '../schedules/schedules';
import type { Sent } from '../sent';
import type { User } from '../store';

const TIME = /^([01]\d|2[0-3]):[0-5]\d$/;
const LONGEST = 24 * 60;

/** Fields that aren't sent are undefined, and stay as they are. */
function timeIn(body: Sent, name: string) {
  if (!body.has(name)) return;
  const time = body.text(name);
  if (!time) return null;
  return TIME.test(time) ? time : refuse(422, '时间不存在，请使用 HH:MM');
}

export function scheduleRoutes({ route, store, schedules, courses }: Context) {
  const one = (entry: Parameters<typeof schedules.shown>[0][number]) =>
    schedules.shown([entry])[0] ?? refuse(404, '日程不存在');

  function fieldsIn(user: User, body: Sent, before: Partial<Schedule> = {}) {
    const course_id = body.id('course_id');
    const minutes = body.amount('estimated_duration');
    if (minutes !== undefined && !(minutes > 0 && minutes <= LONGEST))
      refuse(422, '时长应大于 0，且不超过一天');
    const times = {
      start_time: timeIn(body, 'start_time'),
      end_time: timeIn(body, 'end_time'),
      estimated_duration: minutes,
    };
    const { end_time = times.end_time, estimated_duration = minutes } = alsoChanged(before, times);
    return {
      course_id: course_id && courses.seen(user, course_id).id,
      title: body.text('title'),
      description: body.has('description') ? body.text('description') || null : undefined,
      scheduled_date: body.has('scheduled_date') ? dayIn(body.text('scheduled_date')) : undefined,
      start_time: times.start_time,
      end_time,
      estimated_duration,
      color: body.text('color'),
    };
  }

  route('GET /schedules/schedules')<ScheduleEntry[]>(({ user, query }) => {
    const [status, course] = [query.text('status'), query.id('course_id')];
    return schedules
      .between(user, query.text('start_date') || undefined, query.text('end_date') || undefined)
      .filter((entry) => (!status || entry.status === status) && (!course || entry.course_id === course));
  });
  route('GET /schedules/schedules/today')<ScheduleEntry[]>(({ user }) =>
    schedules.between(user, today(), today()),
  );
  route('GET /schedules/schedules/month')<ScheduleEntry[]>(({ user, query }) =>
    schedules.between(user, ...pageOf(query)),
  );
  route('GET /schedules/schedules/{schedule_id}')<ScheduleEntry>(({ user, params }) =>
    one(schedules.own(user, params.schedule_id)),
  );
  route('POST /schedules/schedules')<ScheduleEntry>(({ user, body }) => {
    const { title, ...fields } = fieldsIn(user, body);
    return one(
      store.schedules.add({
        ...fields,
        title: title || refuse(422, '任务标题不能为空'),
        scheduled_date: fields.scheduled_date ?? dayIn(undefined),
        user_id: user.id,
      }),
    );
  });
  route('PUT /schedules/schedules/{schedule_id}')<ScheduleEntry>(({ user, params, body }) => {
    const before = schedules.own(user, params.schedule_id);
    if (body.text('title') === '') refuse(422, '任务标题不能为空');
    const fields = fieldsIn(user, body, before);
    // The lesson belongs to the course that it was planned for.
    const isMoved = fields.course_id && fields.course_id !== before.course_id;
    return one(store.schedules.change(before.id, { ...fields, ...(isMoved && { node_id: null }) }) ?? before);
  });
  route('DELETE /schedules/schedules/{schedule_id}')(({ user, params }) => {
    store.schedules.remove(schedules.own(user, params.schedule_id).id);
    return { success: true };
  });
}
