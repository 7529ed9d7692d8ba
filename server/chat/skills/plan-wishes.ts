import { DAY } from '../../clock';
import { dayAfter, today } from '../../schedules/schedules';

const A_WEEK = 7;
const A_MONTH = 4 * A_WEEK;
/** About half a year: more is hard to read through in a reply. */
const MOST_WEEKS = 26;

const last = <Found>(found: Iterable<Found>) => [...found].at(-1);

const DIGITS = '零一二三四五六七八九';
const digitIn = (text = '') => DIGITS.indexOf(text.replace('两', '二').replace(/[日天]/, '零') || '零');
/** "40", "1.5", "半", "两", "三十", "一百二十". */
const NUMBER = '(\\d+(?:\\.\\d+)?|[半零一两二三四五六七八九十百]+)';
function numberIn(text: string) {
  if (text === '半') return 0.5;
  const [, hundreds, tens, ten, ones] = /^(?:(.)百)?零?(?:(.?)(十))?(.?)$/.exec(text) ?? [];
  return Number(text) || 100 * digitIn(hundreds) + (ten ? 10 * (digitIn(tens) || 1) : 0) + digitIn(ones);
}

/** How long each day: "40 分钟", "一个半小时", "两小时半", "1 小时 30 分钟". */
const HOURS = new RegExp(
  `${NUMBER}\\s*个?(半)?\\s*(?:小时|钟头|h)(半)?(?:\\s*${NUMBER}\\s*分钟?)?|${NUMBER}\\s*分钟`,
  'g',
);
function minutesIn(said: string) {
  const [, hours, half, more, rest, minutes = '45'] = last(said.matchAll(HOURS)) ?? [];
  if (!hours) return numberIn(minutes);
  return 60 * numberIn(hours) + (half || more ? 30 : 0) + (rest ? numberIn(rest) : 0);
}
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

/** "晚上八点", "7 点半"; "有一点难" is no time. */
const CLOCK = new RegExp(`(早上?|上午|中午|下午|晚上?|(?=\\d))\\s*${NUMBER}\\s*点(半)?`, 'g');
/** When each part of the day begins for whoever names no hour; of an evening it depends on what else there is. */
const PARTS: [named: RegExp, minute: number][] = [
  [/[明后今]早|早上|早晨/, 7.5 * 60],
  [/上午/, 9 * 60],
  [/中午/, 12.5 * 60],
  [/下午/, 14 * 60],
];
function clockIn(said: string) {
  const [, part = '', hour, half] = last(said.matchAll(CLOCK)) ?? [];
  if (!hour) return PARTS.find(([named]) => named.test(said))?.[1];
  const named = numberIn(hour) % 24;
  return 60 * (named < 12 && /[下晚]/.test(part) ? named + 12 : named) + (half ? 30 : 0);
}
/** "晚上八点到九点半" */
const UNTIL = new RegExp(`(?<=点半?)\\s*[到至~-]\\s*[早中上下午晚]*${NUMBER}\\s*点(半)?`);
const HALF_A_DAY = 12 * 60;
function timeIn(said: string) {
  const clock = clockIn(said.replace(UNTIL, ''));
  const [, hour, half] = UNTIL.exec(said) ?? [];
  if (!hour || clock === undefined) return { clock, minutes: minutesIn(said) };
  const minutes = 60 * numberIn(hour) + (half ? 30 : 0) - clock;
  return { clock, minutes: minutes > 0 ? minutes : minutes + HALF_A_DAY };
}

const weekdayAfter = (start: string, name: string) => {
  const days = (digitIn(name) - new Date(`${start}T00:00:00Z`).getUTCDay() + 7) % 7;
  return dayAfter(start, days);
};

/** How each way to name a day reads; what was said last counts. */
const DAYS: [RegExp, (...parts: string[]) => string][] = [
  [/(\d{4}-\d\d-\d\d)/g, (day) => day],
  [
    /(?:(\d{4})年)?(\d{1,2})月(\d{1,2})[日号]/g,
    (year, month = '', day = '') => {
      const date = `${year || today().slice(0, 4)}-${month.padStart(2, '0')}-${day.padStart(2, '0')}`;
      return year || date >= today() ? date : `${Number(date.slice(0, 4)) + 1}${date.slice(4)}`;
    },
  ],
  [
    /下个?月(?:(\d{1,2})[日号])?/g,
    (day) => {
      const [year = 0, month = 0] = today().split('-').map(Number);
      return new Date(Date.UTC(year, month, Number(day) || 1)).toISOString().slice(0, 'YYYY-MM-DD'.length);
    },
  ],
  [/(?<!下个?)周末(?!.{0,2}[不别休])/g, () => weekdayAfter(today(), '六')],
  [/元旦/g, () => `${Number(today().slice(0, 4)) + 1}-01-01`],
  [/(今|明|大后|后)[天晚早]/g, (which) => dayAfter(today(), ['今', '明', '后', '大后'].indexOf(which))],
  [
    new RegExp(`${NUMBER}\\s*个?(天|周|星期)[之以]?后`, 'g'),
    (count, unit) => dayAfter(today(), lengthOf(count, unit)),
  ],
  [
    /(?<![上下每个到至])(?:周|星期)([一二三四五六日天])(?=开始|起|[早上中下晚做有学的\d])/g,
    (name) => weekdayAfter(today(), name),
  ],
  [
    /下个?(?:周|星期)([一二三四五六日天]?)/g,
    (name) => weekdayAfter(weekdayAfter(dayAfter(today(), 1), '一'), name || '一'),
  ],
];

const daysIn = (said: string) =>
  DAYS.flatMap(([way, read]) =>
    [...said.matchAll(way)].map((found) => ({
      index: found.index,
      end: found.index + found[0].length,
      day: read(...found.slice(1).map((part) => part ?? '')),
    })),
  ).sort((one, other) => one.index - other.index);
/** The day that a text names last. */
export const dayIn = (text: string) => daysIn(text.normalize('NFKC')).at(-1)?.day;

const daysUntil = (day: string) => (Date.parse(day) - Date.parse(today())) / DAY;

/** When a plan is to begin, how long it lasts and how much there is time for, as far as it was said. */
export function wishesIn(text: string) {
  const said = text
    .normalize('NFKC')
    .replace(/半年/g, '6个月')
    // Until an exam there is time to study.
    .replace(/(?<=考试?[在是]?)下个?月(?!\d)|下个?月(?=[要就]?考)/g, '还有1个月')
    .replace(/(?<![\d零一二三四五六七八九十])[1一]年(?![级\d])/g, '12个月');
  const { day: named = '', index = 0, end = 0 } = daysIn(said).at(-1) ?? {};
  const isExam = /^[要就]?考/.test(said.slice(end)) || /考试?[在是]?$/.test(said.slice(0, index));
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
  const { clock, minutes } = timeIn(said);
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
