import { now } from '../clock';
import { today } from '../schedules/schedules';
import { sent } from '../sent';
import type { Store } from '../store';
import type { ChatCard } from './records';

type Entry = { title: string; date: string; timeStart?: string; minutes?: number };

/** Whether somebody's calendar already holds this, at that time and as long where these are told. */
export const standsInCalendar = (
  { schedules }: Store,
  user_id: number,
  { title, date, timeStart, minutes }: Entry,
) =>
  schedules
    .where({ user_id, scheduled_date: date })
    .some(
      (one) =>
        one.title === title &&
        (!timeStart || one.start_time === timeStart) &&
        (!minutes || one.estimated_duration === minutes),
    );

/** What each kind of card does once the learner has agreed to it. */
const DEEDS: Record<string, (store: Store, card: ChatCard) => void> = {
  calendar(store, { user_id, card_data }) {
    for (const entry of sent(card_data).parts('entries')) {
      const title = entry.text('title') ?? '学习';
      const date = entry.text('date') ?? today();
      const timeStart = entry.text('timeStart');
      // The same may have been offered twice, and agreed to twice.
      if (standsInCalendar(store, user_id, { title, date, timeStart })) continue;
      store.schedules.add({
        user_id,
        title,
        scheduled_date: date,
        start_time: timeStart,
        end_time: entry.text('timeEnd'),
        estimated_duration: entry.count('minutes'),
        course_id: entry.id('course_id'),
        node_id: entry.id('node_id'),
      });
    }
  },
  confirm({ contents }, { user_id, card_data }) {
    const content = contents.first({ id: sent(card_data).id('content_id') ?? 0, user_id });
    if (content) contents.change(content.id, { deleted_at: now() });
  },
};

export const carryOut = (store: Store, card: ChatCard) => DEEDS[card.card_type]?.(store, card);
