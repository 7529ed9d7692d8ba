import { now } from '../clock';
import { sent } from '../sent';
import type { Store } from '../store';
import type { ChatCard } from './records';

/** What each kind of card does once the learner has agreed to it. */
const DEEDS: Record<string, (store: Store, card: ChatCard) => void> = {
  calendar({ schedules }, { user_id, card_data }) {
    for (const entry of sent(card_data).parts('entries'))
      schedules.add({
        user_id,
        title: entry.text('title') ?? '学习',
        scheduled_date: entry.text('date') ?? now().slice(0, 10),
        start_time: entry.text('timeStart'),
        end_time: entry.text('timeEnd'),
        estimated_duration: entry.count('minutes'),
        course_id: entry.id('course_id'),
        node_id: entry.id('node_id'),
      });
  },
  confirm({ contents }, { user_id, card_data }) {
    const content = contents.first({ id: sent(card_data).id('content_id') ?? 0, user_id });
    if (content) contents.change(content.id, { deleted_at: now() });
  },
};

export const carryOut = (store: Store, card: ChatCard) => DEEDS[card.card_type]?.(store, card);
