import type { Told } from '../learnt/read';
import { EVERY_DAY, type Time } from './times';
import { hasDay, hasHour, isEnd, saysWhen, type When, whensIn } from './whens';

/** Something that is to stand in the calendar, as far as it was said. */
export type Thing = {
  title: string;
  whens: When[];
  /** Then it isn't to be: "周末不用". */
  free: Pick<Time, 'day' | 'on' | 'every'>[];
};

/** Whatever stands between two times that belong together. */
const TOGETHER = /^(?:[\s，,、/~～—-]|和|跟|及|还有|再|[到至起从]|开始)*$/;
const BREAK = /[\s，,。；;！!？?、：:]/;
/** "周五交表 周四晚上提醒我": when it is due, and then when it is asked for. */
const ONLY_ASKS = /^(?:提醒|[叫喊说催])(?:我|一[声下])+/;
/** "定个闹钟", "提醒我个事" and "我下周的班" don't say what for. */
const ONLY_KIND = /^(?:闹[钟铃]|提醒|[一点]?[个件]?事[情儿]?)$|^的/;
/** "滴三次眼药水" */
const TIMES = /(?<!第)[一两二三四五六]次(?=\p{Script=Han})/u;
const ALL_SO = /都[是在]?\s*$/;
const ALSO = /再|[还也又都]|另外/;
const isHour = ({ clock, clocks }: Time) => clock !== undefined || !!clocks;
const isDay = ({ day, every, lasts }: Time) => day !== undefined || (!!every && !lasts);

/** The things that a message names, each with its times in their order. */
function namedIn({ said, untimed, parts }: Told) {
  const things: { title: string; times: Time[]; end: number }[] = [];
  function begin(title = '') {
    const thing = { title, times: [], end: 0 };
    things.push(thing);
    return thing;
  }
  let last: (typeof things)[number] = begin();
  // "复查1月5号 交物业费今晚8点" says first what.
  const areFirst = parts[0]?.is === 'thing' && !!parts.at(-1)?.time;
  /** "七点叫我起床，算了七点半": the later one counts. */
  function isOver(before: Time, time: Time) {
    const isAlike =
      ((isHour(before) && isHour(time)) || (isDay(before) && isDay(time))) && !isEnd(said, time);
    const between = untimed.slice(before.end, time.index);
    const [next = ''] = said.slice(time.end).split(BREAK);
    const own = untimed.slice(time.end, time.end + next.length).trim();
    return (
      isAlike &&
      (own.length < 2 || ONLY_ASKS.test(untimed.slice(time.end).trim())) &&
      !TOGETHER.test(between) &&
      !ALSO.test(between)
    );
  }
  for (const [place, { is, text, time, index, end, goesOn }] of parts.entries()) {
    if ((is !== 'thing' && is !== 'then') || ONLY_KIND.test(text)) continue;
    const { title, times } = last;
    const hours = times.filter((one) => isHour(one) || one.part).length;
    // "周一语文考试 周三数学考试 都是早上八点"
    if (time && (isHour(time) || time.shift) && ALL_SO.test(said.slice(0, index))) {
      for (const one of things) if (time.shift || !one.times.some(isHour)) one.times.push(time);
      continue;
    }
    // "下午去复查，上午要抽血空腹" tells of something else.
    const isAside = !!time?.part && time.clock === undefined && !time.day && !parts[place + 1];
    if (
      isAside &&
      title &&
      hours &&
      BREAK.test(said.slice(last.end, index)) &&
      said.slice(time.end).trim().length > 2
    )
      continue;
    if (time) {
      const next = parts.slice(place + 1).find(({ is }) => is === 'thing');
      // "后天九点面试，提前一天也提醒我", "明天两点上课 后天也是"
      const isAlso = (time.shift || (isDay(time) && !next)) && /^[^\s，,]{0,3}也/.test(said.slice(end));
      // "上午带孙子打疫苗，十点，带上疫苗本"
      const isCloser =
        isHour(time) && !isDay(time) && !times.some(isHour) && BREAK.test(said[time.end] ?? '');
      // "八点到十点开会，提前十分钟提醒我": what has its end stands there as long as it is.
      const isLong = time.shift && times.some((one) => isEnd(said, one));
      if (title && (isAlso || isLong)) last = begin(title);
      // "取票周三，还书周四", but not "30号考科三，八点就要排队"
      else if (
        title &&
        times.length &&
        next &&
        !areFirst &&
        !next.goesOn &&
        !isCloser &&
        !(time.minutes && last.end === index) &&
        (isDay(time) || time.shift || hours) &&
        !isEnd(said, time)
      )
        last = begin();
      last.times = [...last.times.filter((one) => !isOver(one, time)), time];
      continue;
    }
    // "试讲每周二九点半练半小时" names one.
    if (title && text.trim().length < 2) continue;
    // "面试明天九点，体检后天八点" names each before its time.
    const isNext = !!parts[place + 1]?.time;
    const isSame =
      (goesOn && !(areFirst && isNext && times.length)) ||
      (!isNext && times.at(-1)?.day === undefined && hours === 1 && times.some(isDay));
    if (title && (times.at(-1)?.index ?? 0) > last.end && !isSame) last = begin();
    // "小宝周一四点半放学 周二三点半放学"
    if (goesOn && last.title.endsWith(text.trim())) continue;
    const between = last.title && !goesOn ? '，' : '';
    Object.assign(last, { title: last.title + between + text.trim().replace(TIMES, ''), end });
  }
  return things;
}

/** What a message says is to stand in the calendar; what it doesn't say of one thing holds from the one before. */
export function thingsIn(told: Told): Thing[] {
  let last: When = { days: [], clocks: [] };
  const free = told.parts.flatMap(({ is, time }) => (is === 'never' && time ? time : []));
  const things = namedIn(told);
  // "下周二体检！前一天晚上叫我别吃宵夜" tells only when that is.
  const isBeside = (place: number) =>
    !things[place]?.times.some((time) => isHour(time) || time.shift) &&
    !!things[place + 1]?.times.some(({ shift }) => shift) &&
    things[place]?.title !== things[place + 1]?.title;
  const all = things.map(({ title, times }) => {
    const whens = whensIn(told.said, times).map((when, place) => {
      const isAlso = when.shift || when.isSame || place > 0 || !times.length;
      // "报名1月6日截止" is on that day, where nothing is repeated until then.
      const due = when.until && !hasDay(when) ? [{ day: when.until }] : [];
      const {
        days,
        step,
        begins,
        every = begins ? EVERY_DAY : undefined,
      } = hasDay(when) || due.length ? { ...when, days: [...when.days, ...due] } : last;
      const before = when.shift ? last.clocks.map(({ clock, isOpen }) => ({ clock, isOpen })) : last.clocks;
      // "周日晚上也有，同一个时间"
      const isOfOwn = hasHour(when) && !(when.isSame && !when.clocks.length);
      const clocks = isOfOwn || !isAlso ? when.clocks : before;
      last = { ...when, until: due.length ? undefined : when.until, days, every, step, clocks };
      return last;
    });
    // "笔试前一天" is on no day that was told.
    const isSomewhere = !times.some(({ shift = 0 }) => shift < 0) || hasDay(last);
    const isTold = isSomewhere && (times.length > 0 || saysWhen(last));
    return { title, whens: isTold ? whens : [], free };
  });
  return all.filter((_, place) => !isBeside(place));
}
