import { dayAfter } from '../../schedules/schedules';
import { A_DAY, EVENING, EVERY_DAY, isBegin, type Part, type Time } from './times';

/** Days and hours that go together: "明天和后天下午3点" is one, "明天3点，后天5点" are two. */
export type When = Omit<Partial<Time>, 'day' | 'clock' | 'clocks' | 'index' | 'end'> & {
  days: Pick<Time, 'day' | 'again' | 'on'>[];
  clocks: { clock: number; isOpen?: boolean; minutes?: number }[];
  /** "学到1月底" */
  until?: string;
  /** "周一之前" */
  isBefore?: boolean;
  /** "从下周一开始" */
  begins?: boolean;
};
/** In hours. */
const APART = 6;
const LEADS_TO_END = /(?<![改挪移换推调排放加签报迟收])[到至~～—-]\s*$/;
const ENDS = /^(?:左右|多)?(?:就|才)?(?:结束|为止|截止|[下散]课|散会|完事)(?![之以]?后)/;
export const IS_BEFORE = /^[之以]?前(?![\d一两三几]?[天晚])/;

/** Whether a time only ends what another began: "到周五", "大概九点结束", but not "改到周五". */
export const isEnd = (said: string, { index, end }: Time) =>
  LEADS_TO_END.test(said.slice(0, index)) || ENDS.test(said.slice(end));

/** The days and hours that are named one after the other. */
export function whensIn(said: string, times: Time[]) {
  let when: When = { days: [], clocks: [] };
  const whens = [when];
  const parts: Part[] = [];
  for (const time of times) {
    const { day, clock, clocks = [], again, on, others = [], isOpen, index: _index, end, ...rest } = time;
    const ends = isEnd(said, time);
    const isDay = day !== undefined || (time.every && !time.lasts);
    if (isDay && !ends && hasDay(when) && when.clocks.length) {
      when = { days: [], clocks: [] };
      whens.push(when);
    }
    const [from, begun] = [when.days.at(-1)?.day, when.clocks.at(-1)];
    if (day && ends) {
      when.until = from && day < from && again ? dayAfter(day, again) : day;
      // "1月3号到5号"
      if (from) when.every ??= EVERY_DAY;
    } else if (day !== undefined) when.days.push({ day, again, on }, ...others.map((day) => ({ day })));
    if (clock !== undefined && begun && ends) begun.minutes = (clock - begun.clock + A_DAY) % A_DAY;
    else if (clock !== undefined) when.clocks.push({ clock, isOpen });
    when.clocks.push(...clocks.map((clock) => ({ clock })));
    // "每晚睡前" is one.
    if (time.part && clock === undefined && time.part.from - (parts.at(-1)?.from ?? -A_DAY) >= APART)
      parts.push(time.part);
    // "每周一三五，连续四周"
    // "下周一到周五每天" is each of these.
    if (rest.lasts || rest.every === EVERY_DAY) rest.every = when.every ?? rest.every;
    for (const [key, value] of Object.entries(rest))
      if (value !== undefined) Object.assign(when, { [key]: value });
    when.isBefore ||= day !== undefined && IS_BEFORE.test(said.slice(end));
    when.begins ||= day !== undefined && isBegin(said, time);
  }
  // "报名1月6日截止" is on that day, where nothing is repeated until then.
  for (const one of whens)
    if (one.until && !one.days.length && !one.every) {
      one.days.push({ day: one.until });
      one.until = undefined;
    }
  // "周五之前每天"
  const [due] = when.days;
  if (when.every && when.isBefore && due?.day)
    Object.assign(when, { days: [], until: dayAfter(due.day, -1) });
  // "每天早晚"
  if (parts.length > 1 && !when.clocks.length)
    when.clocks = parts.map(({ usual = EVENING }) => ({ clock: usual }));
  return whens;
}

const HALF_A_DAY = A_DAY / 2;
/** Whoever moves what is at eight to noon names another hour. */
export const FAR = 4 * 60;
/** That hour of the half of a day which begins then: "早上的", after "六点". */
const within = (clock: number, from: number) =>
  from + ((((clock - from) % HALF_A_DAY) + HALF_A_DAY) % HALF_A_DAY);
export const NEVER: When = { days: [], clocks: [] };

/** When something is to be, after it was said anew; what wasn't stays as it was. */
export function changed(before: When, said: When): When {
  // "周四也要" is each week, where that was.
  const weekdays = before.every && !said.begins ? said.days.flatMap(({ on = [] }) => on) : [];
  if (weekdays.length) return changed(before, { ...said, days: [], every: weekdays, lasts: before.lasts });
  const [old] = before.clocks;
  // "改到八点半" is in the evening, too, where it was nine in the evening.
  const from = said.part
    ? 60 * said.part.from
    : old
      ? Math.max(0, Math.min(HALF_A_DAY, old.clock - HALF_A_DAY / 2))
      : 60 * (before.part?.from ?? 0);
  const isSettled = !!said.part || !!old || !!before.part;
  // What is moved takes as long as before.
  const named = said.clocks.map((one) => ({ ...one, minutes: one.minutes ?? old?.minutes }));
  const read = (named.length ? named : before.clocks).map((one) => {
    if (!isSettled || !(one.isOpen || (said.part && !said.clocks.length))) return one;
    const clock = within(one.clock, from);
    // Of "晚上", after half past one, only the evening is meant.
    const usual = said.part ? (said.part.usual ?? EVENING) : clock;
    return { ...one, clock: Math.abs(clock - usual) > FAR ? usual : clock, isOpen: false };
  });
  const isDay = said.days.length > 0 || !!said.every;
  // "晚上改成九点半" leaves what is in the morning.
  const [moved] = read;
  const away = ({ clock }: When['clocks'][number]) => Math.abs(clock - (moved?.clock ?? 0));
  const closest = Math.min(...before.clocks.map(away));
  const clocks =
    named.length === 1 && moved && !isDay
      ? before.clocks.map((one) => (away(one) === closest ? moved : one)).concat(old ? [] : moved)
      : read;
  return {
    ...before,
    ...said,
    days: isDay ? said.days : before.days,
    every: isDay && !said.begins ? said.every : (said.every ?? before.every),
    clocks,
    shift: (before.shift ?? 0) + (said.shift ?? 0),
  };
}
export const hasHour = ({ clocks, part }: When) => clocks.length > 0 || !!part;

export const hasDay = ({ days, every }: When) => days.length > 0 || !!every;
