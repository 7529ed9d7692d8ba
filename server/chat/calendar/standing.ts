import { grouped } from '@/lib/grouped';
import { openDone } from '../../schedules/done';
import { today } from '../../schedules/schedules';
import type { Store } from '../../store';
import type { ChatCard, ChatMessage, ChatSession, Entry } from '../records';
import { dateInWords } from './in-words';

export const entriesIn = ({ card_data }: Pick<ChatCard, 'card_data'>) => card_data.entries as Entry[];
/** What stands in the calendar of all that was offered, beside a card and what that would replace. */
export const writtenIn = (cards: ChatCard[], beside?: ChatCard) =>
  cards
    .filter((one) => one.status === 'confirmed' && one !== beside && one.id !== beside?.instead_of)
    .flatMap(entriesIn);

/** What something is called until its learner says what it is. */
export const UNNAMED = '提醒';
export const isNamed = ({ title }: Pick<Entry, 'title'>) => title !== UNNAMED;

const OF_PLAN = / · \d+ 项学习安排$/;
/** What a card plans to learn, where it does. */
export const planIn = ({ card_data }: Pick<ChatCard, 'card_data'>) =>
  card_data.isPlan ? String(card_data.eventTitle).replace(OF_PLAN, '') : '';

/** When all of some entries begin, or end. */
function hourOfAll(entries: Entry[], edge: 'timeStart' | 'timeEnd') {
  const hours = new Set(entries.map((one) => one[edge]));
  return hours.size === 1 ? [...hours][0] : undefined;
}

/** What a card shows of such entries, which come in the order of their days. */
export function shownAs(entries: Entry[], plan?: string) {
  const [first, final] = [entries[0], entries.at(-1)];
  const titles = [...new Set(entries.map(({ title }) => title))].join('、');
  const count = `${entries.length} ${plan ? '项学习安排' : '次'}`;
  return {
    ...(plan && { isPlan: true }),
    eventTitle: !plan && entries.length === 1 ? titles : `${plan ?? titles} · ${count}`,
    dateLabel: [...new Set([first, final].map((one) => one && dateInWords(one.date)))].join(' – '),
    timeStart: hourOfAll(entries, 'timeStart'),
    timeEnd: hourOfAll(entries, 'timeEnd'),
    entries,
  };
}

/** Entries of the calendar as if they had been agreed to by themselves; such a card is in no chat yet. */
const cardOf = (chat: Pick<ChatCard, 'chat_id' | 'user_id'>, entries: Entry[], plan?: string): ChatCard => ({
  ...chat,
  id: 0,
  card_kind: 'card',
  card_type: 'calendar',
  card_data: shownAs(entries, plan),
  status: 'confirmed',
  reply_id: null,
  instead_of: null,
  was_written: false,
  did: null,
  created_at: '',
});

/** By which one is known again. */
export const nameOf = ({ title, date, timeStart = '', minutes }: Entry) =>
  JSON.stringify([title, date, timeStart, minutes]);

/** Those entries that aren't among others. */
export function without(some: Entry[], others: Entry[]) {
  const names = others.map(nameOf);
  return some.filter((one) => !names.includes(nameOf(one)));
}

export const withEntries = (card: ChatCard, entries: Entry[]): ChatCard => ({
  ...card,
  card_data: { ...card.card_data, entries },
});

/** All that somebody has in the calendar from today on and hasn't done: by card, by study plan, and else by its name. */
function standingFor(store: Store, { id: chat_id, user_id }: ChatSession) {
  const { schedules, chatCards, plans } = store;
  const waiting = schedules.where({ user_id, completed_at: null }, { by: 'scheduled_date', since: today() });
  const done = openDone(store)(waiting);
  const left = new Map(
    waiting.flatMap((one) => {
      if (done.has(one.id)) return [];
      const entry: Entry = {
        title: one.title,
        date: one.scheduled_date,
        timeStart: one.start_time ?? undefined,
        timeEnd: one.end_time ?? undefined,
        minutes: one.estimated_duration,
        course_id: one.course_id,
        node_id: one.node_id,
        description: one.description,
        color: one.color,
        plan_id: one.plan_id,
        plan_task_id: one.plan_task_id,
      };
      return [[nameOf(entry), entry] as const];
    }),
  );
  const agreed = chatCards.where({ user_id, card_type: 'calendar', status: 'confirmed' }, { newest: true });
  const cards = agreed.flatMap((card): ChatCard[] => {
    // With what was noted on it since.
    const entries = entriesIn(card).flatMap((entry) => {
      const there = left.get(nameOf(entry));
      left.delete(nameOf(entry));
      return there ? { ...entry, ...there } : [];
    });
    const id = card.chat_id === chat_id ? card.id : 0;
    return entries.length ? [{ ...withEntries(card, entries), id }] : [];
  });
  const others = [...grouped(left.values(), ({ plan_id, title }) => plan_id || title).values()];
  const planOf = ([first]: Entry[]) => plans.first({ id: first?.plan_id ?? 0 })?.title;
  return [...cards, ...others.map((entries) => cardOf({ chat_id, user_id }, entries, planOf(entries)))];
}

/** Asks whether something is to go from the calendar, in whose place comes nothing. */
export const TO_REMOVE = 'confirm';
const REMEMBERED = 20;
/** What was offered so long ago is no longer meant by "都取消". */
const SITTING = 60 * 60_000;

/** What was decided about, and has changed the calendar. */
export type Done = ChatCard & { did: NonNullable<ChatCard['did']> };

/** What a conversation has offered for the calendar, as it now stands there, and all else that does. */
export function offersIn(store: Store, chat: ChatSession, last?: ChatMessage) {
  const cards = store.chatCards
    .where({ chat_id: chat.id, card_type: ['calendar', TO_REMOVE] }, { newest: true, limit: REMEMBERED })
    .filter(({ card_data }) => card_data.entries);
  const written = standingFor(store, chat);
  const proposals = cards.map((card) =>
    card.status === 'confirmed' ? (written.find(({ id }) => id === card.id) ?? withEntries(card, [])) : card,
  );
  const ofLast = proposals.filter(({ reply_id }) => last && reply_id === last.id);
  const pending = proposals.filter(({ status }) => status === 'pending');
  const stands = (id: number | null) => !!id && written.some((one) => one.id === id);
  const spokenOf = ofLast.find(({ status }) => status === 'pending') ?? ofLast[0];
  const sitting = new Date(Date.now() - SITTING).toISOString();
  return {
    replaced: written.find(({ id }) => id && id === spokenOf?.instead_of),
    proposed: spokenOf ?? proposals[0],
    isOfProposed: !!spokenOf,
    offers: proposals.filter(({ status, created_at }) => status !== 'dismissed' && created_at > sitting),
    done: cards
      .filter((card): card is Done => !!card.did)
      .sort((one, other) => (other.did.reply_id ?? 0) - (one.did.reply_id ?? 0)),
    earlier: cards.find(
      ({ id, did, status }) =>
        id === (spokenOf ?? proposals[0])?.instead_of && !did && status !== 'confirmed',
    ),
    shown: ofLast.filter(
      (one) => pending.includes(one) && stands(one.instead_of) && one.card_type !== TO_REMOVE,
    ),
    standing: [...pending.filter((one) => !stands(one.instead_of)), ...written],
  };
}
