import { dayAfter, weekdayOf } from '../../schedules/schedules';
import { minuteOf } from './in-words';
import { A_DAY, AFTER_WORK, EVENING, EVERY_DAY, isBegin, type Part, type Time } from './times';

/** `isOver`: work is over then. */
type Hour = { clock: number; isOpen?: boolean; minutes?: number; isOver?: boolean };
/** Days and hours that go together: "明天和后天下午3点" is one, "明天3点，后天5点" are two. */
export type When = Omit<Partial<Time>, 'day' | 'clock' | 'clocks' | 'index' | 'end'> & {
  days: Pick<Time, 'day' | 'again' | 'on'>[];
  clocks: Hour[];
  /** "学到1月底" */
  until?: string;
  /** "要到五点才结束" */
  endsAt?: Hour;
  /** "周一之前" */
  isBefore?: boolean;
  /** "从下周一开始" */
  begins?: boolean;
  /** Only that is later or earlier: "晚到二十分钟", "提前一小时下班". */
  edge?: 'begin' | 'end';
};
/** In hours. */
const APART = 6;
const HALF_A_DAY = A_DAY / 2;
const FIRST_HOUR = 9 * 60;
const LEADS_TO_END = /(?<![a-z改挪移换推调排放加签报迟收前延拖补])[到至~～—-]\s*$/;
/** "排到1月10号" moves what is once, and ends what is on many days. */
const ENDS_MANY = /(?:排|延长?|顺延)到\s*$/;
/** "结束时间改成21:00" */
const OF_END = /结束(?:时间|得)?[^\d，,。；]{0,3}$/;
const ENDS = /^(?:左右|多)?(?:就|才)?(?:结束|为止|截止|[下散]课|散会|完事)(?![之以]?后)/;
const LEAVES = /^(?:早[走退]|[^\n]*\n[^，,]{0,2}(?:[下收]班|下课|结束|收工|走(?!路)))/;
const IS_AFTER = /^[之以]后(?!再?提醒)/;
const IS_BEFORE = /^[之以]?前(?![\d一两三几]?[天晚])/;

/** Whether a time only ends what another began: "到周五", "大概九点结束", but not "改到周五". */
export const isEnd = (said: string, { index, end }: Pick<Time, 'index' | 'end'>, areMany = false) => {
  const before = said.slice(0, index);
  const leads = LEADS_TO_END.test(before) || OF_END.test(before) || (areMany && ENDS_MANY.test(before));
  return leads || ENDS.test(said.slice(end));
};

export const hasHour = ({ clocks, part }: When) => clocks.length > 0 || !!part;
export const hasDay = ({ days, every }: When) => days.length > 0 || !!every;
/** More than for how long. */
export const saysWhen = (when: When) => hasDay(when) || hasHour(when);

/** The days and hours that are named one after the other. */
export function whensIn(said: string, times: Time[], areMany = false) {
  let when: When = { days: [], clocks: [] };
  const whens = [when];
  const parts: Part[] = [];
  for (const [place, time] of times.entries()) {
    const { day, clock, clocks = [], again, on, others = [], isOpen, index: _index, end, ...rest } = time;
    const ends = isEnd(said, time, areMany && time.day !== undefined);
    // "下周一到周三早上六点，每天都提醒我", "明天晚上八点吃药，每天都要"
    const isTimed = [time, times[place + 1]].some((one) => one?.part || one?.clock !== undefined);
    const isFrom = when.days.length === 1 && when.clocks.length > 0 && !isTimed;
    // "工作日中午十二点半，每天二十分钟"
    const isLength = hasDay(when) && !isTimed && !!times[place + 1]?.minutes;
    const isOfThese = time.every === EVERY_DAY && (!!when.until || isFrom || isLength);
    const isDay = day !== undefined || (time.every && !time.lasts && !isOfThese);
    // "平时半小时，周末一小时"
    if (isDay && !ends && !isBegin(said, time) && hasDay(when) && (when.clocks.length || when.minutes)) {
      when = { days: [], clocks: [] };
      whens.push(when);
    }
    const [from, begun] = [when.days.at(-1)?.day, when.clocks.at(-1)];
    if (day && ends) {
      when.until = from && day < from && again ? dayAfter(day, again) : day;
      // "1月3号到5号"
      if (from) when.every ??= EVERY_DAY;
    } else if (day !== undefined) when.days.push({ day, again, on }, ...others.map((day) => ({ day })));
    if (clock !== undefined && begun && ends) {
      // "早班6点到14点"
      if (begun.isOpen && (clock - begun.clock + A_DAY) % A_DAY > HALF_A_DAY)
        begun.clock = (begun.clock + HALF_A_DAY) % A_DAY;
      begun.minutes = (clock - begun.clock + A_DAY) % A_DAY || A_DAY;
    }
    if (clock !== undefined && !begun && ends) when.endsAt = { clock, isOpen };
    // "改到下午一点结束" doesn't begin in the afternoon.
    if (clock !== undefined && ends) rest.part = undefined;
    else if (clock !== undefined)
      when.clocks.push({ clock, isOpen, ...(AFTER_WORK.test(said.slice(end)) && { isOver: true }) });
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
    if (time.shift && /到/.test(said.slice(time.index, end))) when.edge = 'begin';
    if (time.shift && LEAVES.test(`${said.slice(time.index, end)}\n${said.slice(end)}`)) when.edge = 'end';
    // "周二以后"
    const latest = when.days.at(-1);
    if (day && latest && !ends && IS_AFTER.test(said.slice(end))) {
      latest.day = dayAfter(day, 1);
      when.begins = true;
    }
  }
  // "周五之前每天"
  const [due] = when.days;
  if (when.every && when.isBefore && due?.day)
    Object.assign(when, { days: [], until: dayAfter(due.day, -1) });
  // "早九点到晚九点每两小时喝水"
  const [span = { clock: FIRST_HOUR, minutes: HALF_A_DAY }] = when.clocks;
  if (when.apart)
    when.clocks = Array.from(
      { length: Math.floor((span.minutes ?? HALF_A_DAY) / when.apart) + 1 },
      (_, place) => ({ clock: span.clock + place * Number(when.apart) }),
    );
  // "每天早晚"
  if (parts.length > 1 && !when.clocks.length)
    when.clocks = parts.map(({ usual = EVENING }) => ({ clock: usual }));
  return whens;
}

const MORNING = 5 * 60;
/** Whoever moves what is at eight to noon names another hour. */
const FAR = 4 * 60;
/** That hour of the half of a day which begins then: "早上的", after "六点". */
const within = (clock: number, from: number) =>
  from + ((((clock - from) % HALF_A_DAY) + HALF_A_DAY) % HALF_A_DAY);

/** The hours of a day after they were said anew: "八点半" is in the evening, too, where it was nine in the evening. */
export function hoursAfter(old: Hour[], { clocks, part }: When): Hour[] {
  const [first] = old;
  if (!first) return clocks.length || !part ? clocks : [{ clock: part.usual ?? EVENING }];
  // Nobody moves to the night what isn't there already.
  const least = first.clock < MORNING ? 0 : MORNING;
  const from = part ? 60 * part.from : Math.max(least, Math.min(HALF_A_DAY, first.clock - HALF_A_DAY / 2));
  // What is moved takes as long as before.
  const named = clocks.map((one) => ({ ...one, minutes: one.minutes ?? first.minutes }));
  const read = (clocks.length ? named : old).map((one) => {
    if (!one.isOpen && (clocks.length || !part)) return one;
    const clock = within(one.clock, from);
    // Of "晚上", after half past one, only the evening is meant.
    const usual = part ? (part.usual ?? EVENING) : clock;
    return { ...one, clock: Math.abs(clock - usual) > FAR ? usual : clock, isOpen: false };
  });
  // "改成九点半" leaves what is in the morning.
  const [moved] = read;
  if (!moved || named.length !== 1) return read;
  const away = ({ clock }: Hour) => Math.abs(clock - moved.clock);
  const closest = Math.min(...old.map(away));
  return old.map((one) => (away(one) === closest ? moved : one));
}

/** Whether something at some day and hour is then: "周三", "早上那次", "下周的". */
export const isThen =
  ({ days, every, until, begins, isBefore, lasts = 1, clocks, part }: When) =>
  ({ date, timeStart }: { date: string; timeStart?: string }) => {
    const isDay = ({ day = '', on }: When['days'][number]) =>
      begins
        ? date >= day
        : isBefore
          ? date < day
          : (on?.includes(weekdayOf(date)) ?? (date >= day && date <= (until ?? dayAfter(day, lasts - 1))));
    const start = timeStart === undefined ? undefined : minuteOf(timeStart);
    const isHour = ({ clock, isOpen }: Hour) =>
      start === clock % A_DAY || (isOpen && start === (clock + HALF_A_DAY) % A_DAY);
    const away = start === undefined ? 0 : start - (part?.usual ?? EVENING);
    // Six is in the afternoon, too, and one isn't in the morning.
    const isOfPart =
      !part || Math.abs(away) < FAR || (away === FAR && start !== undefined && start > 13 * 60);
    return (
      (!days.length || days.some(isDay)) &&
      every?.includes(weekdayOf(date)) !== false &&
      (clocks.length && start !== undefined ? clocks.some(isHour) : isOfPart)
    );
  };
