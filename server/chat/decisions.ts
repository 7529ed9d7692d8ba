import { now } from '../clock';
import { sent } from '../sent';
import type { Store } from '../store';
import type { ChatCard } from './records';

/** What each kind of card does once the learner has agreed to it. */
const DEEDS: Record<string, (store: Store, card: ChatCard) => void> = {
  calendar({ schedules }, { user_id, card_data }) {
    const data = sent(card_data);
    schedules.add({
      user_id,
      title: data.text('eventTitle') ?? '学习',
      scheduled_date: data.text('date') ?? now().slice(0, 10),
      start_time: data.text('timeStart'),
      end_time: data.text('timeEnd'),
      estimated_duration: data.count('minutes'),
      course_id: data.id('course_id'),
      node_id: data.id('node_id'),
    });
  },
  confirm({ contents }, { user_id, card_data }) {
    const content = contents.first({ id: sent(card_data).id('content_id') ?? 0, user_id });
    if (content) contents.change(content.id, { deleted_at: now() });
  },
};

export const carryOut = (store: Store, card: ChatCard) => DEEDS[card.card_type]?.(store, card);
