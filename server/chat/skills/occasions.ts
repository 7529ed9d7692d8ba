import { inChina } from '../../china-time';
import { now } from '../../clock';
import { dayAfter, today, weekdayOf } from '../../schedules/schedules';
import { minuteOf } from './in-words';
import { A_DAY, BETWEEN_TIMES, LEADS_TO_END, type Time, timesIn, USUAL_MINUTES } from './times';

/** What is to be done at one time. */
export type Occasion = { date: string; clock: number; minutes: number };

/** Where no hour is named. */
const EVENING = 19.5 * 60;
const HALF_A_DAY = A_DAY / 2;
/** What comes again is put into so many days. */
export const DAYS_AHEAD = 28;
const MOST = 200;

/** Days and hours that go together: "明天和后天下午3点", "明天3点，后天5点" are one and two of them. */
type Group = { days: Time[]; clocks: { time: Time; minutes?: number }[] };

/** "八点提醒我": what stands before it is the time, whatever else is named. */
const CALLS = /^[\s，,]*(?:记得|请)?(?:提醒|[叫喊])/;

function groupsIn(said: string, times: Time[]) {
  const runs: Time[][] = [];
  for (const time of times) {
    const run = runs.at(-1);
    if (run && BETWEEN_TIMES.test(said.slice(run.at(-1)?.end, time.index))) run.push(time);
    else runs.push([time]);
  }
  const isCalled = (run: Time[]) => CALLS.test(said.slice(run.at(-1)?.end));
  const groups: Group[] = [{ days: [], clocks: [] }];
  const used: Time[] = [];
  for (const run of [...runs.filter(isCalled), ...runs.filter((run) => !isCalled(run))]) {
    // "今晚十点复习明天的课": the second day says what is to be done.
    const knowsDay = used.some(({ day }) => day !== undefined);
    const knowsClock = used.some(({ clock }) => clock !== undefined);
    for (const [place, time] of run.entries()) {
      const { day, clock, part } = time;
      if ((day !== undefined && knowsDay) || ((clock !== undefined || part) && knowsClock)) continue;
      used.push(time);
      let group = groups.at(-1) ?? { days: [], clocks: [] };
      if (day !== undefined && group.days.length && group.clocks.length) {
        group = { days: [], clocks: [] };
        groups.push(group);
      }
      if (day !== undefined) group.days.push(time);
      const last = group.clocks.at(-1);
      if (clock === undefined) continue;
      if (last && LEADS_TO_END.test(said.slice(run[place - 1]?.end, time.index)))
        last.minutes = (clock - (last.time.clock ?? 0) + A_DAY) % A_DAY;
      else group.clocks.push({ time });
    }
  }
  return { groups, used: used.sort((one, other) => one.index - other.index) };
}

/**
 * When something is to be done, as far as it isn't over, and the words that say so. Where only the hour or only the day
 * is named, the other is that of `before`.
 */
export function occasionsIn(said: string, before?: Occasion) {
  const { groups, used } = groupsIn(said, timesIn(said));
  const { day: thisDay, clock: thisClock } = inChina(now());
  const thisMinute = minuteOf(thisClock);
  const minutes = used.find((time) => time.minutes)?.minutes ?? before?.minutes ?? USUAL_MINUTES;
  const part = used.findLast((time) => time.part)?.part;
  const every = used.flatMap((time) => (time.every ? [time.every] : []));
  const isOver = ({ date, clock }: Occasion) => date < thisDay || (date === thisDay && clock < thisMinute);
  const at = (day: string, clock: number, minutes: number): Occasion => ({
    date: dayAfter(day, Math.floor(clock / A_DAY)),
    clock: clock % A_DAY,
    minutes,
  });

  function on({ day, again }: Time, clock: Group['clocks'][number] | undefined) {
    const lasts = clock?.minutes ?? minutes;
    const named = clock?.time.clock;
    const first = at(day || today(), named ?? part?.usual ?? before?.clock ?? EVENING, lasts);
    if (!isOver(first)) return first;
    // Whoever says "8点" in the afternoon means the evening.
    const later = at(first.date, first.clock + HALF_A_DAY, lasts);
    if (clock?.time.isOpen && first.clock < HALF_A_DAY && !isOver(later)) return later;
    // Later today, where only the day was named.
    if (named === undefined && day === thisDay)
      return at(day, Math.min(60 * (Math.floor(thisMinute / 60) + 1), A_DAY - 30), lasts);
    return again ? { ...first, date: dayAfter(first.date, again) } : first;
  }
  const dayUnsaid: Time = { index: 0, end: 0, day: before?.date ?? today(), again: before ? undefined : 1 };
  const all = groups.flatMap(({ days, clocks }) =>
    (days.length ? days : [dayUnsaid]).flatMap((day) =>
      (clocks.length ? clocks : [undefined]).flatMap((clock) => {
        const first = on(day, clock);
        if (!every.length) return [first];
        return Array.from({ length: DAYS_AHEAD }, (_, days) => dayAfter(first.date, days))
          .filter((date) => every.every((weekdays) => weekdays.includes(weekdayOf(date))))
          .map((date) => ({ ...first, date }));
      }),
    ),
  );
  const occasions = all
    .slice(0, MOST)
    .sort((one, other) => one.date.localeCompare(other.date) || one.clock - other.clock);
  return {
    used,
    occasions: occasions.filter((one) => !isOver(one)),
    over: occasions.filter(isOver),
    isRepeated: every.length > 0,
  };
}
