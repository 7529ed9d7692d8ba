import { allBut } from '../calendar/all-but';
import {
  byLesson,
  changed,
  entriesOn,
  isAt,
  listedIn,
  type Offered,
  onlyThen,
  pointedAt,
  swapped,
  thenOf,
  thingsOn,
} from '../calendar/changes';
import { behind, clashes, inOrder, isOver, listOf, placed, placeOf, type Thing } from '../calendar/entries';
import { dateInWords, QUESTIONS } from '../calendar/in-words';
import { filled, isEachDay, type Slots, saysDay, saysWhen, weekly } from '../calendar/slots';
import { entriesIn, planIn, shownAs, TO_REMOVE, without, writtenIn } from '../calendar/standing';
import { type Step, stepsIn, thingsIn } from '../calendar/things';
import { meantBy } from '../calendar/understanding';
import { unreadIn } from '../calendar/unread';
import { SURE, type Told } from '../learnt/read';
import type { ChatCard, Entry } from '../records';
import type { Part, Skill, Turn } from '../turn';
import type { Planner } from './planning';
import { areGone, declined, inWords, isPast, offerReminders, UNCHANGED, whichOf } from './reminding';

const CHANGE = '改成这样';
const IF_MEANT = `按「${CHANGE}」或者说“好的”，日历才会改。`;
const CONFUSED = '这一句我没有完全听懂，请一件一件告诉我。';
const IS_FREE = '那时候日历里没有安排，本来就空着。';
const IS_WITHIN = '已经排在这份计划里了。想多学一会儿，告诉我每天几点、学多久。';
const IF_GONE = '真的不要了就说“好的”，日历才会改：';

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

const JUST_NOW = /刚[才刚]?[加排写添放]/;
const EXAM = /考试?$|^考(?!研)/;
/** "周二加一次刑法", but not "每周二加一次" or "一次一小时" */
const ONCE = /(?<!每.*)[加补多再]上?一[次节回]/;
const once = ({ days, ...one }: Slots): Slots => ({ ...one, days: days && { ...days, on: undefined } });

const saysEnds = ({ days: { from, until, lasts } = {} }: Slots) => !!(from ?? until ?? lasts);

/** "算了，只取消6号的" */
const ANEW = /算了|只/;
const isWritten = ({ status }: ChatCard) => status === 'confirmed';
/**
 * Whether a message changes what was just shown, and not what stands in the calendar: that is what is called off, and what is
 * meant where nothing else is then. "周末不学" takes days out of the plan that was shown, and "1月12号不学了" that day out of what
 * stands there.
 */
function goesOnFromShown({ shown, standing }: Turn, { said, wish }: Told, steps: Step[]) {
  const changesOf = (card: ChatCard) => {
    const before = standing.filter(({ id }) => id === card.instead_of).flatMap(entriesIn);
    return [...without(entriesIn(card), before), ...without(before, entriesIn(card))];
  };
  // "1月10号的取消", after "1月9号的挪到晚上8点": both are wanted.
  const isMore =
    !ANEW.test(said) && steps.every(({ now }) => now.length > 0 && !shown.flatMap(changesOf).some(isAt(now)));
  const isThere = (cards: ChatCard[]) =>
    steps.every(({ now }) => !now.length || cards.flatMap(entriesIn).some(isAt(now)));
  const isOfPlan =
    shown.some(planIn) && steps.some(({ now }) => now.some(({ days }) => days?.on ?? days?.every));
  return (wish !== 'declines' || isOfPlan || isMore) && (isThere(shown) || !isThere(standing));
}
/**
 * Where each new entry was before, and what is gone for good: of two that are called alike the one of that day has only moved,
 * or else the first.
 */
function movesIn(gone: Entry[], news: Entry[]) {
  const lost = [...gone];
  const was = new Map<Entry, Entry>();
  const take = (one: Entry, isSame: (other: Entry) => boolean) => {
    const at = lost.findIndex(isSame);
    if (at >= 0 && !was.has(one)) was.set(one, ...(lost.splice(at, 1) as [Entry]));
  };
  for (const one of news) take(one, ({ title, date }) => title === one.title && date === one.date);
  for (const one of news) take(one, ({ title }) => title === one.title);
  return { was, lost };
}
/**
 * Changes what was offered for the calendar, and shows how what stands there would be: that changes only once its learner
 * agrees.
 */
export function changing(planner: Planner): Skill {
  function askHow(card: ChatCard): Part[] {
    const say = planIn(card) ? QUESTIONS.howPlan : `想把「${entriesIn(card)[0]?.title}」${QUESTIONS.how}`;
    return [{ say, of: card }];
  }
  /** Offers anew what was only offered, after more was said of it. */
  function offered(turn: Turn, card: ChatCard, slots: Slots[]) {
    return planIn(card) ? planner.offer(turn, slots, card) : offerReminders(turn, slots, card);
  }
  /** Shows how what stands there would be. */
  function shown(turn: Turn, card: ChatCard, things: Thing[], isPlain: boolean): Part[] {
    const plan = planIn(card);
    // What was only shown, and is now to be otherwise, is told beside what stands there.
    const before = entriesIn(turn.standing.find(({ id }) => id && id === card.instead_of) ?? card);
    const settled = things.flatMap(placed);
    const moved = without(settled, before);
    const stays = settled.filter((one) => !moved.includes(one));
    // Two lessons of a plan come one after the other, and so does what would be there twice.
    const places = settled.map(placeOf);
    const isAgain = (at: number) => places.indexOf(places[at] ?? '') < at;
    const entries: Entry[] = [];
    for (const [at, one] of settled.entries()) {
      const isNext = isAgain(at) || (plan && moved.includes(one));
      entries.push(isNext ? behind(one, [...stays, ...entries]) : one);
    }
    const all = inOrder([...before.filter(isOver), ...entries]);
    const news = without(entries, before);
    const [past] = news.filter(isOver);
    if (past) return [{ say: isPast(past), of: card }];
    const gone = without(before, all);
    if (!news.length && !gone.length)
      return isWritten(card) ? askHow(card) : [{ say: inWords(all) + IF_MEANT, of: card }];
    const titles = [...new Set(all.map(({ subject = plan }) => subject))].join('、');
    const data = { ...shownAs(all, plan ? titles : undefined), confirmText: CHANGE };
    const next = { card: 'calendar', data, instead: card };
    // "周三的不用了" goes at once, as if there were nothing else on its card, but not much of a plan.
    if (isPlain && isWritten(card) && (!plan || gone.length === 1) && !news.length)
      return [{ ...next, told: areGone }];
    const { was, lost } = movesIn(gone, news);
    const late = news.find(({ date, until = date }) => date > until);
    const beside = writtenIn(turn.standing, card);
    const say = [
      `会${news.length ? '改' : '拿掉'}这些，其他安排不变：\n\n${listOf(news.length ? news : gone, was)}\n\n`,
      news.length > 0 && lost.length > 0 && `也会拿掉：\n\n${listOf(lost)}\n\n`,
      late && `注意：${dateInWords(late.date)}比原来定的最后一天还晚。`,
      clashes(news, beside),
      IF_MEANT,
    ];
    return [{ say: say.filter(Boolean).join('') }, next];
  }

  async function change(turn: Turn, told: Told, last?: ChatCard, which?: Slots[]): Promise<Part[]> {
    const { standing, replaced } = turn;
    const plain = stepsIn(told);
    const there = standing.flatMap(thingsOn);
    const rest = allBut(told, there);
    const steps = swapped(told.said, plain, there) ?? rest ?? plain;
    const shownToMove = last && replaced && last !== replaced && entriesIn(last);
    const news = shownToMove ? without(shownToMove, entriesIn(replaced)) : [];
    // "下周三晚上学不了" – "挪到周四吧": what was to go is meant, and still stands there.
    const isBareMove = steps.every((one) => !one.now.length && !one.names.length && one.next.length > 0);
    const toGo = shownToMove && !news.length && isBareMove ? without(entriesIn(replaced), shownToMove) : [];
    const isOfShown = !toGo.length && last !== replaced && goesOnFromShown(turn, told, steps);
    const spokenOf = isOfShown ? last : (replaced ?? last);
    const beside = standing.filter(({ id }) => !turn.shown.some((one) => one.instead_of === id));
    const all = (isOfShown ? [...turn.shown, ...beside] : standing).flatMap(thingsOn);
    const after = new Map<Offered, Thing[]>();
    // "还是1月5号吧", after one lesson was moved, is said of that.
    const moved = shownToMove
      ? [...news, ...toGo]
      : (turn.done.find(({ id, did }) => id === last?.id && did.reply_id === last.reply_id)?.did.added ?? []);
    const isOfMoved = moved.length > 0 && moved.length < (last ? entriesIn(last).length : 0);
    // "刚加的这三个" are what was written last, and "这些" what was just listed.
    const [justNow] = JUST_NOW.test(told.said) ? turn.done.filter(({ did }) => did.added.length) : [];
    const listed = justNow?.did.added ?? (turn.isOfProposed ? [] : listedIn(turn));
    const spoken: Slots[] = [];
    let areGuessed = false;
    for (const said of steps) {
      const isOfThat = !!shownToMove || said.next.some(saysDay);
      const isBare = isOfMoved && isOfThat && !said.isEach && !said.now.length && !said.names.length;
      const bare = isBare ? moved.map(thenOf) : said.now;
      const areThese = !!said.areThese && !said.now.length && !said.names.length;
      const areListed = !which && listed.length > 0 && (areThese || !!justNow);
      const those = listed.filter(isAt(said.now));
      const now = areListed
        ? (those.length ? those : listed).map(thenOf)
        : which
          ? onlyThen(which, said, all)
          : bare;
      const step = byLesson({ ...said, now, isAside: said.isAside && !areListed }, all);
      spoken.push(...step.now);
      const { wish, next } = step;
      const { found, isClear, isGuessed = false } = pointedAt(step, all, spokenOf, turn);
      areGuessed ||= isGuessed;
      const [first] = found;
      if (!first && now.length && !step.names.length && wish === 'declines') return [{ say: IS_FREE }];
      const choices = inOrder(found.flatMap(entriesOn));
      // "过年那几天的" are some of them, and nobody here knows which.
      const isUnread =
        !step.now.length && !!first && isWritten(first.of) && unreadIn(told, choices).length > 0;
      if (!first || ((!isClear || isUnread) && choices.length > 1)) return [{ say: whichOf(choices) }];
      if (wish === 'keeps') continue;
      // "每天早上7点", of a plan that is on each day at several hours, says nothing new of its days.
      const isOnePlan = found.length > 1 && found.every(({ of, slots }) => slots.isPlan && of === first.of);
      if (isOnePlan)
        step.next = step.next.map((one) =>
          isEachDay(one.days) && !saysEnds(one) ? { ...one, days: undefined } : one,
        );
      // "17号的取消 24号改到晚上8点" may be of one plan.
      const isThen = (one: Thing) => !now.length || entriesOn(one).some(isAt(now));
      const each = found.map((thing) =>
        (after.get(thing) ?? [thing]).flatMap((one) =>
          one === thing || isThen(one) ? changed(one, step, isWritten(thing.of)) : one,
        ),
      );
      // "太早了" and "三点店里没人" want it at another time.
      const isOpen = wish !== 'declines' && !each.flat().flatMap(placed).length;
      if (isOpen || (wish !== 'declines' && !now.length && !next.length)) return askHow(first.of);
      for (const [place, thing] of found.entries()) after.set(thing, each[place] ?? []);
    }
    const meant = [...new Set([...after.keys()].map(({ of }) => of))];
    const left = (card: ChatCard) =>
      all.filter(({ of }) => of === card).flatMap((one) => after.get(one) ?? one);
    const gone = meant.filter((card) => !left(card).length);
    // What stands there goes at once only where a message plainly calls off just that, and no plan in passing.
    const written = gone.filter(isWritten);
    const isNamed = told.parts.some(({ is }) => is === 'wrong');
    const lost = meant
      .filter(isWritten)
      .flatMap((card) => without(entriesIn(card), left(card).flatMap(placed)));
    // Each time that was told takes out something, and nothing goes that is at another.
    const isExact =
      (!spoken.length || lost.every(isAt(spoken))) && spoken.every((when) => lost.some(isAt([when])));
    const isPlain =
      told.wish === 'declines' &&
      told.ahead >= SURE &&
      isExact &&
      !rest &&
      !areGuessed &&
      !unreadIn(told, lost).length &&
      meant.filter(isWritten).length < 2 &&
      // "取消", and nothing else, of what was asked about: two things don't go by one word.
      (isNamed || spoken.length > 0 || new Set(lost.map(({ title }) => title)).size < 2) &&
      (isNamed || !written.some(planIn));
    const off = isPlain ? gone : gone.filter((card) => !written.includes(card));
    const changes = meant.filter((card) => !gone.includes(card));
    // Another subject has other lessons.
    const isOther = (card: ChatCard) =>
      !!planIn(card) &&
      left(card).some(({ slots, own }) => own.some(({ subject }) => subject !== slots.title));
    const parts = changes.map((card) =>
      !isOther(card) && (isWritten(card) || !card.card_data.slots)
        ? shown(turn, card, left(card), isPlain)
        : offered(
            turn,
            card,
            left(card).map(({ slots }) => slots),
          ),
    );
    return [
      ...(off.length ? declined(off) : []),
      ...(isPlain || !written.length ? [] : [{ say: IF_GONE }, ...written.map(toRemove)]),
      ...(await Promise.all(parts)).flat(),
      ...(meant.length ? [] : [{ say: UNCHANGED }]),
    ];
  }

  /** "后天也提醒一下", "把英语也排进去": more like what it names, or like the last that was spoken of. */
  async function add(turn: Turn, told: Told, last?: ChatCard): Promise<Part[]> {
    const [step] = stepsIn(told);
    const all = turn.standing.flatMap(thingsOn);
    const like = step && pointedAt({ ...step, now: [] }, all, last, turn).found.at(-1);
    const own = thingsIn(told);
    // "推迟半小时吧，再加一条三点拿报告"
    if (own.some(({ ahead = 0 }) => ahead < 0)) return [{ say: CONFUSED }];
    const isPlan = !!like?.slots.isPlan;
    const isOpen = last?.status === 'pending' && !!last.card_data.slots && like?.of === last;
    const isOnce = isPlan && ONCE.test(told.said);
    // "1月14号考生理，加个考试" is no lesson of a plan, and "周二晚上七点半加一次刑法" is just then.
    const isBeside = (one: Slots) =>
      saysDay(one) && !!one.title && (EXAM.test(one.title) || (isOnce && !isOpen && !!one.hours));
    if (!like || (isPlan && own.every(isBeside))) return offerReminders(turn, own);
    const { title: plan = '' } = like.slots;
    // "内科护理也要排进去", of a plan that has it already
    for (const { title = '', ...more } of isPlan ? own : [])
      if (title && !saysWhen(more) && !more.minutes && (await planner.holds(turn.user, plan, title)))
        return [{ say: `「${title}」${IS_WITHIN}`, of: like.of }];
    const before = isOpen ? all.filter(({ of }) => of === last).map(({ slots }) => slots) : [];
    const news = own.map((one) => {
      const { title = like.slots.title ?? '', longer, ...more } = isPlan && !isOnce ? weekly(one) : one;
      // "周六上午九点也加两小时"
      if (longer) Object.assign(more, saysDay(one) ? { minutes: longer } : { longer });
      // An exam without an hour is for the whole day.
      const isTimed = !!one.hours || (!isPlan && EXAM.test(title));
      const isWhole = one.title && saysDay(one) && isTimed && !one.isSame;
      if (isOnce && saysDay(one)) return { minutes: like.slots.minutes, ...once(more), title };
      // "再加一个下周日的" is just then, whatever pattern that is like.
      const days = isPlan || !one.days?.dates ? {} : { days: one.days };
      return { ...(isWhole ? one : { ...filled(like.slots, more), ...days }), title };
    });
    if (isOpen) return offered(turn, last, [...before, ...news]);
    if (!isPlan) return offerReminders(turn, news);
    // "计划里加上历史" takes turns with all that the plan has at that hour.
    const isMore = !isOnce && own.every((one) => one.title && !saysWhen(one) && !one.minutes);
    if (!isMore || !isWritten(like.of)) return planner.offer(turn, news);
    const there = all.filter(({ of }) => of === like.of).map(({ slots }) => slots);
    const isThen = ({ hours }: Slots) => hours?.[0]?.clock === like.slots.hours?.[0]?.clock;
    const dates = [...new Set(there.filter(isThen).flatMap(({ days }) => days?.dates ?? []))].sort();
    const more = news.map((one) => ({ ...one, days: { ...one.days, dates } }));
    return planner.offer(turn, [...there, ...more], like.of);
  }
  return {
    tool: 'plan_study',
    fits: (turn) => /change|add/.test(meantBy(turn)?.does ?? ''),
    reply(turn) {
      const meant = meantBy(turn);
      if (meant?.does === 'add') return add(turn, meant.told, meant.last);
      return meant?.does === 'change' ? change(turn, meant.told, meant.last, meant.which) : [];
    },
  };
}
