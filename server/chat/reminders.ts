import { groupSchedulesByDate } from '@/lib/calendar/month';
import type { Suggestions } from '../home/suggestions';
import { type Schedules, today } from '../schedules/schedules';
import type { Store, User } from '../store';
import type { Reminder } from './records';

type Draft = Pick<Reminder, 'topic' | 'source' | 'category' | 'content'>;

/** What assistants tell by themselves: what stands in the calendar today, and what there is reason to do next. */
export function openReminders(
  { reminders, together }: Store,
  schedules: Schedules,
  suggestions: Suggestions,
) {
  function due(user: User): Draft[] {
    const day = today();
    const entries = groupSchedulesByDate(schedules.between(user, day, day)).get(day) ?? [];
    const open = entries.filter(({ status }) => status !== 'completed');
    const titles = open.slice(0, 3).map(({ title, start_time }) => `${start_time ?? ''}「${title}」`);
    const more = open.length > 3 ? `等 ${open.length} 项` : '';
    const content = `今天还有 ${titles.join('、')}${more}没有完成。`;
    const ofToday = { topic: `schedule ${day}`, source: 'schedule_today', category: 'schedule', content };
    return [
      ...(open.length ? [ofToday] : []),
      ...suggestions.of(user).map(({ topic, category, text }) => ({
        topic,
        source: 'study_suggestion',
        category,
        content: text,
      })),
    ];
  }
  return {
    /** Notes what has come up since they were last asked for, and drops what is no longer so. What was read stays so. */
    renew: (user: User) =>
      together(() => {
        const told = reminders.where({ user_id: user.id });
        const drafts = due(user);
        for (const { id, topic } of told)
          if (!drafts.some((draft) => draft.topic === topic)) reminders.remove(id);
        for (const draft of drafts) {
          const before = told.find(({ topic }) => topic === draft.topic);
          if (!before) reminders.add({ user_id: user.id, ...draft });
          else if (before.content !== draft.content) reminders.change(before.id, draft);
        }
      }),
  };
}
