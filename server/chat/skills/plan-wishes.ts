import { DAY } from '../../clock';
import { dayAfter, today } from '../../schedules/schedules';
import { A_DAY, LEADS_TO_END, NUMBER, numberIn, type Time, timesIn, USUAL_MINUTES } from './times';

const A_WEEK = 7;
const A_MONTH = 4 * A_WEEK;
/** About half a year: more is hard to read through in a reply. */
const MOST_WEEKS = 26;

const last = <Found>(found: Iterable<Found>) => [...found].at(-1);

/** How long it lasts. */
const LENGTH = new RegExp(`(?<![周第上学])${NUMBER}\\s*(天|个?周|个?星期|个月)(?![之以]?后)`, 'g');
/** "一天学半小时" */
const DAILY = /[1一]天(?=.{0,8}(?:分钟|小时))/g;
/** "今晚有两个小时" is for one evening, "从今晚开始" or "每晚" for more. */
const ONE_DAY = /(?:今|明|后)[天晚早]|(?:周|星期)[一二三四五六日天]|\d[日号]/;
const GOES_ON = /每|从|开始|起(?!床)|[一1]天/;
/** "推迟三天", "提前一周". */
const SHIFTS = new RegExp(`(推迟|提前)\\s*${NUMBER}\\s*个?(天|周|星期)`, 'g');
const lengthOf = (count: string, unit: string) => numberIn(count) * (unit === '天' ? 1 : 7);

/** When each day begins, and how long that day lasts: "晚上八点到九点半", "每晚一个半小时". */
function timeIn(said: string, times: Time[]) {
  const minutes = times.findLast(({ minutes }) => minutes)?.minutes ?? USUAL_MINUTES;
  const clocks = times.filter(({ clock }) => clock !== undefined);
  const isEnd = ({ index }: Time, place: number) =>
    LEADS_TO_END.test(said.slice(clocks[place - 1]?.end ?? index, index));
  const place = clocks.findLastIndex((time, place) => !isEnd(time, place));
  const [{ clock } = {}, end] = clocks.slice(Math.max(0, place), place + 2);
  if (clock === undefined) return { clock: times.findLast(({ part }) => part)?.part?.usual, minutes };
  return { clock: clock % A_DAY, minutes: end?.clock ? (end.clock - clock + A_DAY) % A_DAY : minutes };
}

/** "周三有课" begins a plan, "周三休息" and "周末不学" don't. */
const BEGINS = /^(?:开始|起|[早上中下晚做有学的\d])/;
const IS_FREE = /^.{0,2}[不别休]/;
const beginsIn = (said: string, { index, end, day, again }: Time) =>
  !!day &&
  (!again || BEGINS.test(said.slice(end))) &&
  !(/末$/.test(said.slice(index, end)) && IS_FREE.test(said.slice(end)));

const daysUntil = (day: string) => (Date.parse(day) - Date.parse(today())) / DAY;

/** When a plan is to begin, how long it lasts and how much there is time for, as far as it was said. */
export function wishesIn(text: string) {
  const said = text
    .normalize('NFKC')
    .replace(/半年/g, '6个月')
    // Until an exam there is time to study.
    .replace(/(?<=考试?[在是]?)下个?月(?!\d)|下个?月(?=[要就]?考)/g, '还有1个月')
    .replace(/(?<![\d零一二三四五六七八九十])[1一]年(?![级\d])/g, '12个月');
  const times = timesIn(said);
  const { day: named = '', index = 0, end = 0 } = times.findLast((time) => beginsIn(said, time)) ?? {};
  const isExam =
    !!named && (/^[要就]?考/.test(said.slice(end)) || /考试?[在是]?$/.test(said.slice(0, index)));
  const day = isExam ? '' : named;
  const shift = [...said.slice(index).matchAll(SHIFTS)].reduce(
    (sum, [, way, count = '', unit = '']) => sum + (way === '推迟' ? 1 : -1) * lengthOf(count, unit),
    0,
  );
  const start = dayAfter(day >= today() ? day : dayAfter(today(), 1), shift);
  function lasts() {
    const [, count, unit = ''] = last(said.replace(SHIFTS, '').replace(DAILY, '每天').matchAll(LENGTH)) ?? [];
    if (count) return numberIn(count) * (unit === '天' ? 1 : unit === '个月' ? A_MONTH : A_WEEK);
    if (isExam) return daysUntil(named) - 1;
    if (!day || GOES_ON.test(said)) return A_WEEK;
    return /周末/.test(said) ? 2 : ONE_DAY.test(said) ? 1 : A_WEEK;
  }
  const days = Math.max(1, Math.round(lasts()));
  const { clock, minutes } = timeIn(said, times);
  return {
    start: [start, today()].sort().at(-1) ?? start,
    clock,
    minutes: Math.round(Math.min(240, Math.max(10, minutes))),
    /** Where it is no number of weeks. */
    days: days % A_WEEK ? days : undefined,
    weeks: Math.min(MOST_WEEKS, Math.ceil(days / A_WEEK)),
    onlyWorkdays:
      /工作日|(?:周|星期)一[到至](?:周|星期)?五|周末.{0,2}(不|别|休)|(不要?|别)[排学]?周末|[一每]周学?[五5]天/.test(
        said,
      ),
  };
}
