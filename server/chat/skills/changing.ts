import { isDeepStrictEqual } from 'node:util';
import type { User } from '../../store';
import { besideOff } from '../calendar/busy';
import { addedBy, changedBy } from '../calendar/changes';
import { callsOff } from '../calendar/doubts';
import { dateInWords } from '../calendar/in-words';
import { clashes, entriesOf, inOrder, isOver, placeOf } from '../calendar/occasions';
import type { Around } from '../calendar/pointing';
import { planIn, type Standing, shownAs, TO_REMOVE } from '../calendar/standing';
import { untilIn } from '../calendar/steps';
import { thingsIn } from '../calendar/things';
import { A_DAY } from '../calendar/times';
import { isAlike } from '../calendar/titles';
import { meantBy } from '../calendar/understanding';
import { hasDay } from '../calendar/whens';
import { read, SURE, saysMore, type Told } from '../learnt/read';
import type { ChatCard, Entry } from '../records';
import type { Part, Skill, Turn } from '../turn';
import type { Planner } from './planning';
import { declined, inWords, isPast, UNCHANGED, WRITTEN, whichOf } from './reminding';

const MOST_SHOWN = 14;
const IF_MEANT = '按「加入日历」或者说“好的”，就换成这样。';
const IF_GONE = '日历里还没有动。不要了就说“好的”：';
const IF_FINE = '合适的话，按「加入日历」写进去。';
const CALLS_OFF = /[删撤]|取消|不要|[去拿]掉|免了|算了/;
const AGAIN = /以后|每|都|也|一直|起/;
const IS_QUESTION = /[吗？?]|(.)不\1/;

/** Of several things that are called so, each may stay. */
const toRemove = (card: ChatCard): Part => ({
  card: TO_REMOVE,
  data: {
    question: `要把「${card.card_data.eventTitle}」（${card.card_data.dateLabel}）从日历里拿掉吗？`,
    confirmText: '拿掉',
    cancelText: '保留',
    entries: [],
  },
  instead: card,
});

const cardsIn = (entries: Standing[]) => [...new Set(entries.flatMap(({ of }) => of ?? []))];
const isWritten = ({ status }: ChatCard) => status === 'confirmed';
const hoursOf = ({ timeStart, timeEnd }: Entry) => (timeStart ? `${timeStart}–${timeEnd}` : '');
const asWritten = ({ of: _of, tasks: _tasks, ...entry }: Standing): Entry => entry;

/** Nothing is learnt after the exam, unless it was to be so. */
function isBeforeExam({ before: said }: Turn, told: Told, before: Standing[]) {
  const dues = [...said.map((text) => read(text, 'planner')), told].flatMap((one) => untilIn(one) ?? []);
  const due = dues.findLast((day) => before.every(({ date }) => date <= day));
  return ({ date }: Standing) => !due || date <= due;
}

/**
 * Changes what was offered for the calendar, and shows how what stands there would be: that changes only once its learner
 * agrees.
 */
export function changing({ tasksOf }: Planner): Skill {
  function askHow(card: ChatCard, [first]: Standing[]): Part[] {
    const say = planIn(card)
      ? '想怎么改？比如“换成法考”“每天 30 分钟”“改成 8 周”“周四改到晚上9点”“周末不学”或者“我早8点到晚6点上班”。'
      : `想把「${first?.title}」改到什么时候？比如“改到明天下午4点”。`;
    return [{ say, of: card }];
  }
  /** What becomes of some cards. */
  async function changed(
    user: User,
    cards: ChatCard[],
    all: Standing[],
    later: Standing[],
    beside: Standing[] = [],
  ): Promise<Part[]> {
    const isOn = ({ of }: Standing) => !!of && cards.includes(of);
    const [before, after] = [all.filter(isOn), later.filter(isOn)];
    const isNew = (one: Standing) => !before.some((old) => isDeepStrictEqual(old, one));
    const past = after.find((one) => isNew(one) && isOver(one));
    if (past && !after.some((one) => isNew(one) && !isOver(one)))
      return [{ say: isPast(past), of: cards[0] }];
    // "以后都改成早上七点" leaves what is tonight.
    const isThere =
      ({ title, date }: Standing) =>
      (old: Standing) =>
        old.title === title && old.date === date;
    const left = after.flatMap((one) =>
      isNew(one) && isOver(one) ? before.filter(isThere(one)).slice(0, 1) : one,
    );
    const news = left.filter(isNew);
    const gone = before.filter((one) => !left.some((same) => isDeepStrictEqual(same, one)));
    const off = gone.filter(
      ({ of, title }) => of && isWritten(of) && !news.some((one) => one.title === title),
    );
    const lost = gone.length - off.length - news.length;
    const lines = [...news, ...(news.length ? off : gone)].map(
      (one) =>
        `- **${dateInWords(one.date)}** ${hoursOf(one)}：${one.title}${news.includes(one) ? '' : '，不要了'}`,
    );
    const areWritten = cards.some(isWritten);
    const some = `${areWritten ? '会改这些' : '只改了这些'}，其他安排不变：\n\n${lines.slice(0, MOST_SHOWN).join('\n')}\n\n${news.length && lost > 0 ? `另有 ${lost} 项拿掉了。` : ''}`;
    const next = async (card: ChatCard) => {
      const own = left.filter(({ of }) => of === card);
      const titles = [...new Set(own.map(({ title, subject = title }) => subject))].join('、');
      const sessions = own.filter(({ tasks }) => tasks);
      const settled = own.filter(({ tasks }) => !tasks).map(asWritten);
      const entries = inOrder([...settled, ...(await tasksOf(user, sessions))]);
      const data = shownAs(entries, planIn(card) ? titles : undefined);
      return { card: 'calendar', data, instead: card };
    };
    const say = [
      news.length < left.length || off.length ? some : inWords(left),
      clashes(news, [...beside, ...left.filter((one) => !news.includes(one))]),
      areWritten ? IF_MEANT : IF_FINE,
    ].join('');
    return [{ say }, ...(await Promise.all(cards.map(next)))];
  }
  async function change(turn: Turn, told: Told, around: Around): Promise<Part[]> {
    const { last, all } = around;
    const result = changedBy(around, told);
    const named = all.filter(({ title }) => told.names.some((name) => isAlike(title, name)));
    if ('among' in result) return [{ say: whichOf(named.length ? named : result.among) }];
    const isPutOff = told.parts.some(({ time }) => (time?.shift ?? 0) >= A_DAY);
    // "周一周三也不行" calls off no lesson, and "周三不学了" only speaks of the next one.
    const never = told.parts.flatMap(({ is, time }) => (is === 'never' && time ? time : []));
    const isBusy =
      never.length > 0 && !told.parts.some(({ is }) => /then|thing/.test(is)) && !CALLS_OFF.test(told.said);
    const isOnce = never.length === 1 && never[0]?.on?.length === 1 && !AGAIN.test(told.said);
    const inTime = (lessons: Standing[], before: Standing[]) =>
      lessons.length > before.length ? lessons : lessons.filter(isBeforeExam(turn, told, before));
    const of = (card: ChatCard, entries: Standing[]) => {
      const own = entries.filter((one) => one.of === card);
      if (!planIn(card) || entries === all) return own;
      const before = all.filter((one) => one.of === card);
      return inTime(lessonsAfter(card, before, own), before);
    };
    const lessonsAfter = (card: ChatCard, before: Standing[], own: Standing[]) => {
      const [first, ...more] = before.filter((one) => !own.includes(one));
      if (isBusy && isWritten(card) && first && own.length < before.length) {
        const off = [first, ...more].filter(({ date }) => !isOnce || date === first.date);
        return inOrder(besideOff(turn.before, before, off, ...(isOnce ? [] : [told])));
      }
      return isPutOff ? inOrder(besideOff(turn.before, own)) : own;
    };
    const cards = cardsIn(all).filter((card) => !isDeepStrictEqual(of(card, all), of(card, result.after)));
    const [ofOne, ...others] = cardsIn(named);
    const spokenOf = others.length ? last : (ofOne ?? last);
    if (!cards.length) {
      if (!spokenOf) return [{ say: UNCHANGED }];
      // "就十点半" only says again what was offered.
      const isYes = told.wish === 'takes' || !saysMore(told.said, told.parts);
      if (
        !isWritten(spokenOf) &&
        isYes &&
        told.parts.some(({ time }) => time) &&
        !IS_QUESTION.test(told.said)
      )
        return [{ decided: spokenOf, as: 'confirmed' }, { say: WRITTEN }];
      return askHow(spokenOf, of(spokenOf, all));
    }
    const before = cards.flatMap((card) => of(card, all));
    const after = cards.flatMap((card) => of(card, result.after));
    const gone = cards.filter((card) => !after.some((one) => one.of === card));
    const written = gone.filter(isWritten);
    // What stands there goes at once only where a message plainly calls off just that.
    const isPlain =
      told.ahead >= SURE &&
      written.length <= Math.max(1, told.names.length) &&
      written.every((card) => of(card, all).every((one) => callsOff(told.said, one)));
    const off = isPlain ? gone : gone.filter((card) => !written.includes(card));
    const changes = cards.filter((card) => !gone.includes(card));
    const beside = all.filter(({ of }) => of && isWritten(of) && !cards.includes(of));
    return [
      ...(off.length ? declined(off) : []),
      ...(isPlain || !written.length ? [] : [{ say: IF_GONE }, ...written.map(toRemove)]),
      ...(changes.length ? await changed(turn.user, changes, before, after, beside) : []),
    ];
  }
  /** "再加一个晚上九点的", or something else with a day of its own */
  function add(turn: Turn, told: Told, { all, last, ...around }: Around): Part[] | Promise<Part[]> {
    const own = thingsIn(told);
    const isKnown = ({ title }: Entry) => own.some((one) => one.title && isAlike(title, one.title));
    const isOwn = own.every(({ title, whens }) => title && whens.some(hasDay)) && !all.some(isKnown);
    // "大后天也是同样的时间去拿药", "考前一周每天晚上看错题"
    const times = told.parts.flatMap(({ time }) => time ?? []);
    const isLikeLast = times.some(
      ({ isSame, shift = 0 }) => isSame || (shift < 0 && !times.some(({ day }) => day)),
    );
    const more =
      own.length && isOwn && !isLikeLast ? entriesOf(own) : addedBy({ all, last, ...around }, told);
    const [first] = more;
    if (!first) return [{ say: whichOf(all) }];
    const card = last?.status === 'pending' ? last : undefined;
    const there = all.map(placeOf);
    const planned = last && planIn(last) ? all.filter(({ of }) => of === last) : [];
    const isInTime =
      planned.length && !times.some(({ day, on }) => day && !on)
        ? isBeforeExam(turn, told, planned)
        : () => true;
    const news = more.filter((one) => !there.includes(placeOf(one)) && !isOver(one) && isInTime(one));
    const isThere = `「${first.title}」已经在里面了，不用再加。`;
    if (!news.length) return [{ say: isOver(first) ? isPast(first) : isThere, of: card }];
    if (!card)
      return [{ say: inWords(news) + IF_FINE }, { card: 'calendar', data: shownAs(news.map(asWritten)) }];
    return changed(
      turn.user,
      [card],
      all,
      inOrder([...all.filter(({ of }) => of === card), ...news.map((one) => ({ ...one, of: card }))]),
    );
  }
  return {
    tool: 'plan_study',
    fits: (turn) => /change|add/.test(meantBy(turn)?.does ?? ''),
    reply(turn) {
      const meant = meantBy(turn);
      if (meant?.does === 'add') return add(turn, meant.told, meant.around);
      return meant?.does === 'change' ? change(turn, meant.told, meant.around) : [];
    },
  };
}
