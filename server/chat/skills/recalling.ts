import { sum } from '@/lib/sum';
import type { Schedule } from '../../schedules/records';
import { today } from '../../schedules/schedules';
import { inOrder, listOf } from '../calendar/entries';
import { dateInWords } from '../calendar/in-words';
import { datesOf, saysDay, slotsIn } from '../calendar/slots';
import { entriesIn, writtenIn } from '../calendar/standing';
import { isUnknown, timesIn, unknownIn } from '../calendar/times';
import { dated } from '../calendar/understanding';
import { read } from '../learnt/read';
import type { Entry } from '../records';
import type { Services } from '../services';
import { knownIn } from '../subject';
import { asksFor, type Part, type Skill, type Turn } from '../turn';
import { wishOf } from '../wishes';

/** "钢琴课在几点" */
const ASKS_WHEN = /几点|[什啥]么?时候|哪几?[天日]|(?:周|星期|礼拜)几|几号/;

const MOST_DONE = 5;
const called = ({ title, subject = '' }: Entry) => `${title}\n${subject}`;

/** What stands on the days that are asked for. Whoever names none also learns what comes next. */
function plannedOn(asked: string, entries: Entry[], all: Pick<Schedule, 'title' | 'scheduled_date'>[]) {
  const named = slotsIn(asked, timesIn(asked)).filter(saysDay).flatMap(datesOf);
  const days = named.length ? named : [today()];
  const there = entries.filter(({ date }) => days.includes(date));
  const next = named.length ? [] : entries.filter(({ date }) => date > today());
  const name = [...new Set([days[0] ?? '', days.at(-1) ?? ''])].map(dateInWords).join('到');
  // What was learnt ahead of its day still stands there.
  const done = all
    .filter((one) => days.includes(one.scheduled_date) && !there.some(({ title }) => title === one.title))
    .map(({ title }) => `「${title}」`);
  return [
    there.length
      ? `${name}有 ${there.length} 项安排：\n\n${listOf(there)}`
      : done.length
        ? `${name}的安排都已经完成了。`
        : `${name}没有安排，有空。`,
    ...(done.length ? [`已经完成的：${done.slice(0, MOST_DONE).join('')}`] : []),
    ...(next.length ? [`接下来是：\n\n${listOf(next)}`] : []),
  ].join('\n\n');
}

/** When something is that a message names: "瑜伽课是周几来着". What alone is named is spoken of from then on. */
function whenOf(name: string, { standing }: Turn): Part[] {
  const isNamed = (one: Entry) => called(one).includes(name);
  const cards = standing.filter((card) => writtenIn([card]).some(isNamed));
  const all = inOrder(cards.flatMap(entriesIn)).filter(isNamed);
  return [{ say: `日历里有：\n\n${listOf(all)}`, of: cards.length === 1 ? cards[0] : undefined }];
}

/** Tells learners what stands in their calendar, and what else there is to do. */
export function recalling({ store, overview }: Services): Skill {
  function toDo({ user }: Turn) {
    const { banks, unknown_cards } = overview.of(user, today(), today(), 0);
    const wrong = sum(banks.map((bank) => bank.wrong));
    return wrong || unknown_cards
      ? `等着复习的有 ${wrong} 道错题、${unknown_cards} 张没有掌握的闪卡，都在「数据与复习」里，点开就能练。`
      : '没有等着复习的错题和闪卡。想学新的，就放一份资料进来，或者让我排一份计划。';
  }
  function replyTo(turn: Turn): Part[] | undefined {
    const { standing } = turn;
    const message = dated(turn.message, standing);
    const entries = inOrder(writtenIn(standing));
    const all = () =>
      store.schedules.where({ user_id: turn.user.id }, { by: 'scheduled_date', since: today() });
    const asksWhen = ASKS_WHEN.test(message);
    const name = asksWhen ? knownIn(message, entries.map(called).join('\n'), 2) : undefined;
    if (name && read(message, '', undefined, [name]).wish === 'planned') return whenOf(name, turn);
    const wish = wishOf(turn);
    const days = timesIn(message).flatMap(({ day }) => day ?? []);
    if (wish === 'todo' && !days.some((day) => day !== today()))
      return [{ say: `${plannedOn('今天', entries, all())}\n\n${toDo(turn)}` }];
    // "下周一都学什么"
    const isAhead = wish === 'own' && days.some((day) => day > today());
    // "七七事变是哪天", where nothing is called so, is asked of their notes.
    const isOfNotes = asksWhen && !days.length && read(message).parts.some(({ is }) => is === 'thing');
    if ((wish !== 'planned' && wish !== 'todo' && !isAhead) || isOfNotes) return;
    const asked = days.length ? message : asksFor(turn) + message;
    const unknown = unknownIn(asked);
    // "端午节是哪天" is asked of what they learn.
    if (unknown && asksWhen) return;
    return [{ say: unknown ? isUnknown(unknown) : plannedOn(asked, entries, all()) }];
  }
  return { fits: (turn) => !!replyTo(turn), reply: (turn) => replyTo(turn) ?? [] };
}
