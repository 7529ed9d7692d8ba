import { type Part, read, type Told } from '../learnt/read';
import { A_DAY, EVENING, type Time, timesIn } from './times';

/** What a plan doesn't go beyond, however much there is to learn. */
export type Limits = {
  /** Nothing goes on after that hour: "晚上10点以后不学". */
  latest?: Pick<Time, 'clock' | 'isOpen'>;
  /** In minutes, all that is learnt on one day: "每天晚上最多一个半小时". */
  most?: number;
  /** "每天只学一科" */
  isOneADay?: boolean;
};

/** Nobody ends their evening before that. */
const EARLIEST = 18.5 * 60;

const CLAUSE = /[^，,。；;！!\n]+/g;
const AFTER = /^[之以]?后/;
const ENDS_BEFORE = /^[之以]?前[^，]{0,3}(?:结束|完|睡|休息)/;
const UP_TO = /(?:[超不别]过|晚于|最晚?[学排]?到?|[不别]要?[学排]到)$/;
const AT_MOST = /最多|[顶至]多|[不别][要能]?超过|以内/;
/** "生物每天最多半小时" says how long that takes. */
const OF_A_DAY = /^(?:但是?|不过|我|最[好多])?(?:[每一][天日晚]|晚上)/;
const ONE_SUBJECT = /[每一][天日晚][^两二三四五六\d]{0,4}一[门科]/;
const OFTEN = /[一每](?:周|星期|礼拜)[^，]*[次天]$/;

/** The hour that ends each day, where a clause tells one. */
function latestIn(clause: string) {
  const isBusy = ({ end, clock, isOpen }: Time) =>
    AFTER.test(clause.slice(end)) &&
    // "下午三点以后不上班" leaves the evening free.
    Number.isFinite(endOfDay({ latest: { clock, isOpen } })) &&
    read(clause, 'plan').parts.some(({ is, time }) => is === 'never' && time?.end === end);
  const times = timesIn(clause);
  // "明天考试10点前结束"
  if (times.some(({ day }) => day)) return;
  return times.find(
    (time) =>
      time.clock !== undefined &&
      (UP_TO.test(clause.slice(0, time.index)) || ENDS_BEFORE.test(clause.slice(time.end)) || isBusy(time)),
  );
}

function clausesIn(said: string) {
  return [...said.matchAll(CLAUSE)].map(({ 0: text, index }) => {
    const latest = latestIn(text);
    const isMost = AT_MOST.test(text) && OF_A_DAY.test(text);
    const most = isMost ? timesIn(text).find(({ minutes }) => minutes) : undefined;
    const often = timesIn(text).find(({ every, end }) => every && OFTEN.test(text.slice(0, end)));
    return { text, index, latest, most, often, isOneADay: ONE_SUBJECT.test(text) };
  });
}

export function limitsIn(said: string): Limits {
  const all = clausesIn(said);
  const latest = all.findLast((one) => one.latest)?.latest;
  const most = all.findLast((one) => one.most)?.most?.minutes;
  return {
    ...(latest && { latest: { clock: latest.clock, isOpen: latest.isOpen } }),
    ...(most && { most }),
    ...(all.some((one) => one.isOneADay) && { isOneADay: true }),
  };
}

/** What holds after one more message: whoever then names a later hour, or more time, wants that. */
export function limitsAfter({ latest, most, ...more }: Limits, said: string): Limits {
  const times = timesIn(said);
  const isKept = (is: 'clock' | 'minutes') => times.every((time) => time[is] === undefined);
  return {
    ...more,
    ...(latest && isKept('clock') && { latest }),
    ...(most && isKept('minutes') && { most }),
    ...limitsIn(said),
  };
}

/** On which days of a week it is to be, where only their number was told: "一周三次就行". */
export const oftenIn = (said: string) => clausesIn(said).findLast(({ often }) => often)?.often?.every;

const TELLS_WHY = /晚了|太[晚多累密满]|[这那]么[晚多]|吃不消|[两三四五六\d][门科]/;
/** What else a message says of a plan than what it doesn't go beyond, nor how often it is to be, and why. */
export const besideLimits = (said: string) =>
  clausesIn(said)
    .filter((one) => !one.latest && !one.most && !one.often && !one.isOneADay && !TELLS_WHY.test(one.text))
    .map(({ text }) => text)
    .join('，');

/** The hour that ends each day is none at which something begins, and what there may be of a day is no length beside others. */
export function withoutLimits({ said, parts, ...told }: Told): Told {
  const all = clausesIn(said);
  const indexesOf = (is: 'latest' | 'most') =>
    all.flatMap(({ index, [is]: time }) => (time ? index + time.index : []));
  const [ends, longest] = [indexesOf('latest'), indexesOf('most')];
  const isOf = (indexes: number[]) => (part: Part) => indexes.includes(part.index);
  const areTimed = parts.some((part) => !!part.time?.minutes && !isOf(longest)(part));
  return {
    ...told,
    said,
    parts: parts.filter((part) => !isOf(areTimed ? [...ends, ...longest] : ends)(part)),
  };
}

/** By when all is over that begins then, in minutes since the day began: "别超过10点" of an evening is at 22:00. */
export function endOfDay({ latest }: Limits, start = EVENING) {
  const { clock = A_DAY, isOpen } = latest ?? {};
  const end = isOpen && clock <= start ? clock + A_DAY / 2 : clock;
  const isLimit = end <= A_DAY && (end > start || end >= EARLIEST);
  return latest && isLimit ? end : Number.POSITIVE_INFINITY;
}
