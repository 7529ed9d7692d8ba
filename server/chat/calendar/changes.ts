import { grouped } from '@/lib/grouped';
import { dayAfter, daysBetween, today } from '../../schedules/schedules';
import type { Told } from '../learnt/read';
import type { Entry } from '../records';
import { A_SHIFT, besideWork, busyIn, restIn, tellsWork, timesOf, workIn } from './busy';
import { clockAt, minuteOf } from './in-words';
import { moreDays, movedTo } from './moved';
import { aheadOf, daysOf, inOrder, reminds } from './occasions';
import { type Around, isMissed, isPlanned, pointedAt, seriesIn, takesAway } from './pointing';
import { movedWith, sessionsOf } from './sessions';
import { isNamed, type Standing } from './standing';
import { aimOf, type Change, clausesIn, isAnew, SWAPS, stays, stepsIn, untilIn } from './steps';
import { A_DAY, EVERY_DAY } from './times';
import { corrected, isAlike } from './titles';
import { hasDay, hasHour, isEnd, isThen, type When, whensIn } from './whens';

const WORKDAYS = 5;
const HALF_A_SHIFT = A_SHIFT / 2;
const OF_REMINDER = /提醒|[叫喊]|闹[钟铃]/;
const OTHERS = /别的|其[他它余]|剩下/;

/** Two things, or two days, take each other's times. */
function swapped(entries: Standing[], { names, now, next }: Change, said: string): Standing[] {
  const groups =
    names.length > 1
      ? names.map((name) => entries.filter(({ title }) => isAlike(title, name)))
      : [...now, ...next].length > 1
        ? [...now, ...next].map((time) => entries.filter(isThen(whensIn(said, [time])[0] as When)))
        : seriesIn(entries);
  const [some = [], others = []] = groups;
  const placeOf = (one: Standing) => others[some.indexOf(one)] ?? some[others.indexOf(one)];
  return entries.map((one) => {
    const { date, timeStart, timeEnd, minutes = 0 } = placeOf(one) ?? one;
    // A shift has its own hours, whoever takes it.
    if (date !== one.date && minutes >= HALF_A_SHIFT) return { ...one, date };
    const isSameDay = one.title === placeOf(one)?.title && one.timeStart !== timeStart;
    return { ...one, timeStart, timeEnd, minutes, ...(!isSameDay && { date }) };
  });
}

/** A usual week after the first message that says when there is time. */
export function weekAfter(week: Standing[], told: Told): Standing[] | undefined {
  const { said } = told;
  const { next, never } = timesOf(told);
  const until = untilIn(told);
  if (!next.length && !never.length && !until) return;
  const moved = movedTo(week, next, said, until, true);
  // "五点到七点要做饭" takes nothing away that has no hour yet, nor "周一到周五上班" the evenings.
  const busy = busyIn(said, never);
  const isOff = (when: When) =>
    hasDay(when) && !when.clocks.length && !(!hasHour(when) && when.every?.length === WORKDAYS);
  const free = moved.filter((one) => !busy.some((when) => isOff(when) && isThen(when)(one)));
  return inOrder(besideWork(free, busy)).filter(restIn(said));
}

/** The lessons of a plan on other days, one after the other: "改成周二周四", "都改到周末晚上八点", "改成一周学完". */
function onOtherDays(lessons: Standing[], change: Change, said: string): Standing[] | undefined {
  const { next } = change;
  const whens = whensIn(said, next);
  const days = [...grouped(lessons, ({ date }) => date).values()];
  const weekdays = whens.flatMap(({ every = [], days }) => [...every, ...days.flatMap(({ on = [] }) => on)]);
  const isFrom = whens.some(({ begins, until, lasts = 0 }) => begins || until || lasts >= EVERY_DAY.length);
  const isOfWeek =
    isAnew(change, said) && !isFrom && weekdays.length > 0 && weekdays.length < EVERY_DAY.length;
  // "隔天学一次"
  const step = whens.find(({ step }) => step)?.step;
  const [{ lasts = days.length } = {}] = whens;
  const isShorter = lasts < days.length && !whens.some(hasDay) && !moreDays(next, said);
  if (days.length < 2 || !(isOfWeek || step || isShorter)) return;
  const times = days.length;
  const on = isOfWeek ? { every: weekdays, times } : step ? { step, times } : { lasts };
  const dates = daysOf({ days: [], clocks: [], ...on }, lessons[0]?.date ?? '');
  const onThese = days.flatMap((ofDay, place) => {
    const date = dates[Math.floor((place * dates.length) / days.length)] ?? '';
    return ofDay.map((one) => ({ ...one, date }));
  });
  const hours = next.filter(({ day, every }) => !day && !every);
  return movedTo(onThese, hours, said);
}

/** The same entries after a step. */
function after(meant: Standing[], change: Change, said: string, until?: string) {
  if (SWAPS.test(change.text) && !change.title) return swapped(meant, change, said);
  // What was missed on several days is made up for on one.
  const subjects = new Set(meant.map(({ tasks, title, subject = tasks && title }) => subject));
  // Subjects that take turns do so on their new days, too.
  const areTurns = subjects.size > 1 && new Set(meant.map(({ date }) => date)).size === meant.length;
  const areOne = areTurns && !subjects.has(undefined) && !change.names.length;
  const each = meant.some(isMissed) ? meant.map((one) => [one]) : areOne ? [meant] : seriesIn(meant);
  return each.flatMap((some) => {
    const moved = (all: Standing[]) => movedTo(all, change.next, said, until);
    if (some[0]?.subject) {
      const before = sessionsOf(some);
      const together = onOtherDays(before, change, said) ?? moved(before);
      // "周二周四的都挪到周六" leaves out no lesson.
      const sessions =
        together.length < before.length ? before.flatMap((one) => moved([one]).slice(0, 1)) : together;
      const { of } = some[0];
      // Another subject has lessons of its own; what one evening is for instead is written as it was said.
      const tasks = sessions.length === 1 && of?.status === 'confirmed' ? undefined : [];
      return change.title
        ? sessions.map((one) => ({ ...one, of, title: change.title, tasks }))
        : sessions.flatMap(movedWith);
    }
    const titleOf = (one: Standing) =>
      isPlanned(one) || !isNamed(one)
        ? change.title || one.title
        : corrected(one.title, change.names[0] ?? '', change.title);
    const named = some.map((one) => ({ ...one, title: titleOf(one) }));
    // "票改签到九点" moves what is at nine, and its reminder as far.
    const ahead =
      OF_REMINDER.test(said) || !change.next.some(({ clock }) => clock) ? 0 : aheadOf(named[0] as Entry);
    if (!ahead) return moved(named);
    const by = (all: Standing[], shift: number) => movedTo(all, [{ index: 0, end: 0, shift }], '');
    return moved(by(named, ahead)).flatMap((one) =>
      by([{ ...one, description: reminds(one.date, one.timeStart) }], -ahead),
    );
  });
}

/** What goes where only some of it stays: "瑜伽只上周三的" leaves the dentist alone, who stands on the same card. */
function besides(some: Standing[], all: Standing[], { text, next }: Change) {
  const rest = all.filter((one) => !some.includes(one));
  // "其他还是七点" takes nothing else away.
  if (OTHERS.test(text) && takesAway(text)) return rest;
  const ofCard = rest.filter(({ of }) => some.some((one) => one.of === of));
  const alike = seriesIn(all)
    .filter((series) => series.some((one) => some.includes(one)))
    .flat()
    .filter((one) => rest.includes(one));
  return alike.length || next.length ? alike : ofCard;
}

/** "周五学不了，周六补上", "都补到明天": two of the same don't stand at one time, nor do those that are moved together. */
function behind(one: Standing, others: Standing[], together: Standing[]): Standing {
  const { timeStart, timeEnd = '', minutes = 0 } = one;
  const isSame = (other: Standing) =>
    other.of === one.of && (other.title === one.title || (!!one.subject && other.subject === one.subject));
  const isTaken = [...others.filter(isSame), ...together].some(
    (other) => other.date === one.date && other.timeStart === timeStart,
  );
  const later = { ...one, timeStart: timeEnd, timeEnd: clockAt(minuteOf(timeEnd) + minutes) };
  return isTaken && timeStart && timeStart < timeEnd ? behind(later, others, together) : one;
}

/** On each card by itself: what is offered beside the same that stands there takes nothing away. */
const inOrderOnEach = (all: Standing[]) => [...grouped(all, ({ of }) => of).values()].flatMap(inOrder);

/** In minutes, from today on. */
const minuteIn = ({ date, timeStart = '00:00' }: Standing) =>
  A_DAY * daysBetween(today(), date) + minuteOf(timeStart);

/** How all that stands there is after a message that changes some of it; else of what it may speak. */
export function changedBy(around: Around, told: Told): { after: Standing[] } | { among: Standing[] } {
  // "支部会别动"
  const staying = clausesIn(told.said).filter(({ text }) => stays(text, told.names));
  const isKept = (name: string) => staying.some(({ text }) => text.includes(name));
  const kept = around.all.filter(({ title }) =>
    told.names.some((name) => isKept(name) && isAlike(title, name)),
  );
  if (kept.length && kept.length < around.all.length) {
    const without = (said: string) =>
      staying.reduce(
        (rest, { text, index }) =>
          rest.slice(0, index) + ' '.repeat(text.length) + rest.slice(index + text.length),
        said,
      );
    const rest: Told = {
      ...told,
      said: without(told.said),
      untimed: without(told.untimed),
      parts: told.parts.filter(({ index }) => without(told.said)[index] !== ' '),
      names: told.names.filter((name) => !isKept(name)),
    };
    const changed = changedBy({ ...around, all: around.all.filter((one) => !kept.includes(one)) }, rest);
    return 'after' in changed ? { after: inOrderOnEach([...kept, ...changed.after]) } : changed;
  }
  const { said, names } = told;
  let { all } = around;
  // "我早八点到晚六点上班" takes nothing away from a plan.
  if (tellsWork(told) && !takesAway(said))
    return {
      after: inOrderOnEach(all.flatMap((one) => (isPlanned(one) ? besideWork([one], workIn(told)) : one))),
    };
  // "理货干到12月31号 后面的都不要了"
  const end = told.parts.find(({ time }) => time?.day && isEnd(said, time, true))?.time?.day;
  if (end && takesAway(said)) {
    const some = pointedAt({ text: '', words: told.untimed, names, now: [] }, around, said);
    const later = some.filter(({ date }) => date > end);
    if (later.length && later.length < some.length)
      return { after: inOrderOnEach(all.filter((one) => !later.includes(one))) };
  }
  const steps = stepsIn(told, around);
  let off: Standing[] = [];
  let moved: { dates: string[]; shift: number } | undefined;
  for (const [place, step] of steps.entries()) {
    // "真题改到周日，政治也跟着过去": what was on the same day goes as far.
    const along = step.isAlong ? moved : undefined;
    const near = along ? all.filter(({ date }) => along.dates.includes(date)) : all;
    const next = along ? [{ index: 0, end: 0, shift: along.shift }] : step.next;
    const aimIn = (all: Standing[]) => aimOf({ ...step, next }, { ...around, all }, told);
    // "元旦不学，单词挪到前一天"
    const isOfOff = off.some(({ title }) => step.names.some((name) => isAlike(title, name)));
    const again = !step.isOff && isOfOff ? aimIn(off) : undefined;
    const { some, own, isOnly } = again?.some.length ? again : aimIn(near);
    // "周末不要排，每天三十分钟", where nothing is on these days
    if (!some.length && step.isOff && steps.length > 1) continue;
    if (!some.length && !place) return { among: all };
    const others = isOnly && some.length ? besides(some, all, own) : [];
    const isSettled = step.isOff || !some.length || (isOnly && !own.next.length);
    const left = all.filter((one) => !some.includes(one));
    const isAtOnce = whensIn(said, own.next).some(hasHour);
    const news: Standing[] = [];
    for (const one of isSettled ? [] : after(some, own, said, untilIn(told)))
      news.push(behind(one, left, isAtOnce ? [] : news));
    // What is once isn't lost by being moved: "多玩一天 返程往后推一天".
    const isLost = !isSettled && news.length < some.length && seriesIn(some).length === some.length;
    if (isLost && steps.length === 1) return { among: some };
    if (isLost) continue;
    const [old, one] = [some[0], news[0]];
    if (old && one) moved = { dates: some.map(({ date }) => date), shift: minuteIn(one) - minuteIn(old) };
    const gone = isOnly ? others : step.isOff || !isSettled ? some : [];
    off = step.isOff ? gone : [];
    all = [...all.filter((one) => !gone.includes(one)), ...news];
  }
  return { after: inOrderOnEach(all) };
}

/** "再加一个晚上九点的", "周四也想加一节瑜伽，时间一样": like what it names, or like the last of it. */
export function addedBy(around: Around, { said, untimed, parts, names }: Told): Standing[] {
  const next = parts.flatMap(({ time }) => time ?? []);
  // Beside what is only offered, yet, something else is like that: "晚上八点学马原半小时".
  const { last } = around;
  const offered = last?.status === 'pending' ? around.all.filter(({ of }) => of === last) : [];
  const isThere = (name: string) => !offered.length || offered.some(({ title }) => isAlike(title, name));
  const thing = parts.find(({ is, text }) => is === 'thing' && !names.includes(text))?.text;
  const title = thing ?? names.find((name) => !isThere(name));
  const spoken = { text: '', words: untimed, names: names.filter(isThere), now: [] };
  const near = offered.length ? { ...around, all: offered } : around;
  const found = pointedAt(spoken, near, said);
  const all = names.length > 1 && !title ? found : seriesIn(found).at(-1);
  if (!all?.length) return [];
  // "考前一周每天晚上八点看错题"
  const ahead = next.find(({ shift = 0 }) => shift <= -A_DAY);
  const often = next.find(({ every }) => every);
  const [one] = all;
  if (one && ahead?.shift && often?.every) {
    const when = { days: [], clocks: [], every: often.every, until: dayAfter(one.date, -1) };
    const hours = next.flatMap((time) => (time === ahead ? [] : { ...time, every: undefined }));
    return daysOf(when, dayAfter(one.date, ahead.shift / A_DAY)).flatMap((date) =>
      movedTo([{ ...one, date, title: title ?? one.title }], hours, said),
    );
  }
  // "家长会和体检都提前一天提醒我"
  if (next.some(({ shift = 0 }) => shift < 0))
    return all.flatMap((one) =>
      movedTo(
        [{ ...one, title: title ?? one.title, description: reminds(one.date, one.timeStart) }],
        next,
        said,
      ),
    );
  // "今天晚上加一次"
  const isOne = next.some(({ day }) => day) && !next.some(({ every, lasts, on }) => every || lasts || on);
  const like = isOne ? all.slice(0, 1) : all;
  return inOrder(
    movedTo(
      like.map((one) => ({ ...one, title: title ?? one.title })),
      next,
      said,
    ),
  );
}
