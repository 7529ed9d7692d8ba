import { daysAgo } from '../clock';
import type { Context } from '../context';
import { learnerOf } from './learner';

const HOUR = 3600_000;
const SECONDS_EACH = 25;
/** How long ago the learner practised each bank, and how many of its questions. */
const VISITS = [
  { title: '公考', days: 3, answered: 45 },
  { title: '软件设计师', days: 0, answered: 13 },
];

const NOTES = [
  { question: '8 位补码能够表示', body: '补码没有 -0，省下的那个编码给了 -128，所以负数多一个。' },
  { question: '下列属于死锁必要条件', body: '四个条件缺一个就不会死锁，答题时先找被破坏的是哪一个。' },
];

/** What the learner of two weeks has answered, starred and noted: one bank to its end, another half way. */
export function seedPractice({ store, newcomers }: Context) {
  const learner = learnerOf(store);
  const { id: user_id } = learner;
  newcomers.give(learner, 'just_looking');
  const own = store.banks.where({ user_id, content_id: null });
  for (const { id } of own) store.banks.change(id, { created_at: daysAgo(14) });
  for (const { title, days, answered } of VISITS) {
    const { id: bank_id = 0 } = own.find((bank) => bank.title.includes(title)) ?? {};
    const items = store.bankItems.where({ bank_id });
    const is_completed = answered === items.length;
    const last_question_index = is_completed ? answered - 1 : answered;
    const duration_seconds = SECONDS_EACH * answered;
    const ended = Date.now() - (24 * days + 1) * HOUR;
    const updated_at = new Date(ended).toISOString();
    const { id: round_id } = store.rounds.add({
      user_id,
      bank_id,
      practice_mode: 'chapter',
      total_count: items.length,
      duration_seconds,
      last_question_index,
      last_question_id: items[last_question_index]?.id,
      created_at: new Date(ended - duration_seconds * 1000).toISOString(),
      updated_at,
      ...(is_completed && { is_completed, finished_at: updated_at }),
    });
    for (const [question_index, { id: item_id, ...item }] of items.slice(0, answered).entries()) {
      const is_correct = question_index % 5 !== 3;
      const other = item.options.find(({ label }) => label !== item.answer)?.label;
      const selected_answer = is_correct ? item.answer : (other ?? '不会');
      const time_spent_ms = SECONDS_EACH * 1000;
      store.answers.add({ round_id, item_id, question_index, selected_answer, is_correct, time_spent_ms });
      store.lastVerdicts.add({ user_id, bank_id, group_id: item.group_id, item_id, is_correct });
      if (question_index % 6 === 4) store.itemFavorites.add({ user_id, bank_id, item_id });
      const { body = '' } = NOTES.find(({ question }) => item.question.includes(question)) ?? {};
      if (body) store.itemNotes.add({ user_id, bank_id, item_id, body, is_public: false, updated_at });
    }
  }
}
