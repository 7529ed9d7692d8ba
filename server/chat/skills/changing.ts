import { changed, pointedAt } from '../calendar/changes';
import { clashes, inOrder, isOver, placed, placeOf, type Thing } from '../calendar/entries';
import { dateInWords, QUESTIONS } from '../calendar/in-words';
import { type Offered, tasksIn, thingsOn } from '../calendar/sessions';
import { filled, type Slots, saysDay, weekly } from '../calendar/slots';
import { entriesIn, planIn, type Standing, shownAs, TO_REMOVE } from '../calendar/standing';
import { stepsIn, thingsIn } from '../calendar/things';
import { meantBy } from '../calendar/understanding';
import { SURE, type Told } from '../learnt/read';
import type { ChatCard, Entry } from '../records';
import type { Part, Skill, Turn } from '../turn';
import type { Planner } from './planning';
import { CAN_UNDO, declined, isPast, type Reminding, UNCHANGED, whichOf } from './reminding';

const MOST_SHOWN = 14;
const IF_MEANT = '按「加入日历」或者说“好的”，就换成这样。';
const CONFUSED = '这一句我没有完全听懂，请一件一件告诉我。';
const IS_FREE = '那时候日历里没有安排，本来就空着。';
const IF_GONE = '日历里还没有动。不要了就说“好的”：';

export const toRemove = (card: ChatCard): Part => ({
  card: TO_REMOVE,
  data: {
    question: `要把「${card.card_data.eventTitle}」（${card.card_data.dateLabel}）从日历里拿掉吗？`,
    confirmText: '拿掉',
    cancelText: '保留',
    entries: [],
  },
  instead: card,
});

const isWritten = ({ status }: ChatCard) => status === 'confirmed';
const asWritten = ({ of: _of, tasks: _tasks, ...entry }: Standing): Entry => entry;
const lineOf = ({ date, timeStart, timeEnd, title }: Entry) =>
  `- **${dateInWords(date)}** ${timeStart ? `${timeStart}–${timeEnd}` : ''}：${title}`;

/**
 * Changes what was offered for the calendar, and shows how what stands there would be: that changes only once its learner
 * agrees.
 */
export function changing(reminders: Reminding, planner: Planner): Skill {
  function askHow(card: ChatCard): Part[] {
    const say = planIn(card) ? QUESTIONS.howPlan : `想把「${entriesIn(card)[0]?.title}」${QUESTIONS.how}`;
    return [{ say, of: card }];
  }
  /** Offers anew what was only offered, after more was said of it. */
  function offered(turn: Turn, card: ChatCard, slots: Slots[]) {
    return planIn(card) ? planner.offer(turn, slots, card) : reminders.offer(turn, slots, card);
  }
  /** Shows how what stands there would be. */
  function shown(turn: Turn, card: ChatCard, things: Thing[], isPlain: boolean): Part[] {
    const plan = planIn(card);
    const before = entriesIn(card);
    const later = things.flatMap(placed);
    const entries = later.flatMap(tasksIn).map(asWritten);
    const all = inOrder([...before.filter(isOver), ...entries]);
    const there = before.map(placeOf);
    const news = entries.filter((one) => !there.includes(placeOf(one)));
    const [past] = news.filter(isOver);
    if (past) return [{ say: isPast(past), of: card }];
    const gone = before.filter((one) => !all.some((next) => placeOf(next) === placeOf(one)));
    if (!news.length && !gone.length) return askHow(card);
    const titles = [...new Set(all.map(({ subject = plan }) => subject))].join('、');
    const next = { card: 'calendar', data: shownAs(all, plan ? titles : undefined), instead: card };
    // "周三的不用了" goes at once, as if there were nothing else on its card.
    if (isPlain && !plan && !news.length)
      return [
        { ...next, isAgreed: true },
        { say: `好的，已经从日历里拿掉了：\n\n${gone.map(lineOf).join('\n')}\n\n${CAN_UNDO}` },
      ];
    const lines = news.length ? news.map(lineOf) : gone.map((one) => `${lineOf(one)}，不要了`);
    const lost = news.length ? gone.length - news.length : 0;
    const beside = turn.standing.filter((one) => one !== card && isWritten(one)).flatMap(entriesIn);
    const say = [
      `会改这些，其他安排不变：\n\n${lines.slice(0, MOST_SHOWN).join('\n')}\n\n`,
      lost > 0 && `另有 ${lost} 项拿掉了。`,
      clashes(news, beside),
      IF_MEANT,
    ];
    return [{ say: say.filter(Boolean).join('') }, next];
  }

  async function change(turn: Turn, told: Told, last?: ChatCard): Promise<Part[]> {
    const all = turn.standing.flatMap((card) => thingsOn(card, told.names));
    const after = new Map<Offered, Thing[]>();
    for (const step of stepsIn(told)) {
      const { wish, now, next } = step;
      const { found, isClear } = pointedAt(step, all, last, turn);
      const [first] = found;
      if (!first && now.length && !step.names.length && wish === 'declines') return [{ say: IS_FREE }];
      if (!first || !isClear) return [{ say: whichOf(found.flatMap(({ of }) => entriesIn(of))) }];
      if (wish === 'keeps') continue;
      const each = found.map((thing) => changed(thing, step, isWritten(thing.of)));
      // "太早了" and "三点店里没人" want it at another time.
      const isOpen = wish !== 'declines' && !each.flat().length;
      if (isOpen || (wish !== 'declines' && !now.length && !next.length)) return askHow(first.of);
      for (const [place, thing] of found.entries()) after.set(thing, each[place] ?? []);
    }
    const cards = [...new Set([...after.keys()].map(({ of }) => of))];
    const left = (card: ChatCard) =>
      all.filter(({ of }) => of === card).flatMap((one) => after.get(one) ?? one);
    const gone = cards.filter((card) => !left(card).length);
    // What stands there goes at once only where a message plainly calls off just that, and no plan in passing.
    const written = gone.filter(isWritten);
    const isNamed = told.parts.some(({ is }) => is === 'wrong');
    const isPlain =
      told.wish === 'declines' &&
      told.ahead >= SURE &&
      written.length < 2 &&
      (isNamed || !written.some(planIn));
    const off = isPlain ? gone : gone.filter((card) => !written.includes(card));
    const changes = cards.filter((card) => !gone.includes(card));
    const parts = changes.map((card) =>
      card.card_data.slots && !isWritten(card)
        ? offered(
            turn,
            card,
            left(card).map(({ slots }) => slots),
          )
        : shown(turn, card, left(card), isPlain && cards.length === 1),
    );
    return [
      ...(off.length ? declined(off) : []),
      ...(isPlain || !written.length ? [] : [{ say: IF_GONE }, ...written.map(toRemove)]),
      ...(await Promise.all(parts)).flat(),
      ...(cards.length ? [] : [{ say: UNCHANGED }]),
    ];
  }

  /** "后天也提醒一下", "把英语也排进去": more like what it names, or like the last that was spoken of. */
  function add(turn: Turn, told: Told, last?: ChatCard): Part[] | Promise<Part[]> {
    const [step] = stepsIn(told);
    const all = turn.standing.flatMap((card) => thingsOn(card, []));
    const like = step && pointedAt({ ...step, now: [] }, all, last, turn).found.at(-1);
    const own = thingsIn(told);
    // "推迟半小时吧，再加一条三点拿报告"
    if (own.some(({ ahead = 0 }) => ahead < 0)) return [{ say: CONFUSED }];
    const isPlan = !!like?.slots.isPlan;
    if (!like) return reminders.offer(turn, own);
    const isOpen = last?.status === 'pending' && !!last.card_data.slots && like.of === last;
    const before = isOpen ? all.filter(({ of }) => of === last).map(({ slots }) => slots) : [];
    const [only] = own;
    // Subjects that share their time take turns.
    const isShared = isPlan && isOpen && own.length === 1 && only?.title && !saysDay(only);
    if (isShared) {
      const shared = before.map((one) => filled(one, { ...only, title: `${one.title}、${only.title}` }));
      return offered(turn, last, shared);
    }
    const news = own.map((one) => {
      const { title = like.slots.title, longer, ...more } = isPlan ? weekly(one) : one;
      // "周六上午九点也加两小时"
      if (longer) Object.assign(more, saysDay(one) ? { minutes: longer } : { longer });
      const isWhole = one.title && saysDay(one) && one.hours && !one.isSame;
      return { ...(isWhole ? one : filled(like.slots, more)), title };
    });
    if (isOpen) return offered(turn, last, [...before, ...news]);
    return isPlan ? planner.offer(turn, news) : reminders.offer(turn, news);
  }
  return {
    tool: 'plan_study',
    fits: (turn) => /change|add/.test(meantBy(turn)?.does ?? ''),
    reply(turn) {
      const meant = meantBy(turn);
      if (meant?.does === 'add') return add(turn, meant.told, meant.last);
      return meant?.does === 'change' ? change(turn, meant.told, meant.last) : [];
    },
  };
}
