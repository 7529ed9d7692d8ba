import { sum } from '@/lib/sum';
import { typedWordsOf } from '../../making/study/words';
import { dayAfter } from '../../schedules/schedules';
import { namedIn } from './naming';
import { A_DAY, BEGINS, EVENING, EVERY_DAY, type Part, type Time, toldIn } from './times';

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
type Named = Pick<Thing, 'title' | 'whens'> & { isCalled: boolean };
/** Something that is to stand in the calendar, as far as it was said. */
export type Thing = {
  title: string;
  whens: When[];
  /** Then it isn't to be: "周末不用". */
  free: Pick<Time, 'day' | 'on' | 'every'>[];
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
    when.begins ||= day !== undefined && BEGINS.test(said.slice(end));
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
const FAR = 4 * 60;
/** That hour of the half of a day which begins then: "早上的", after "六点". */
const within = (clock: number, from: number) =>
  from + ((((clock - from) % HALF_A_DAY) + HALF_A_DAY) % HALF_A_DAY);
const NEVER: When = { days: [], clocks: [] };

/** When something is to be, after it was said anew; what wasn't stays as it was. */
export function changed(before: When, said: When): When {
  const [old] = before.clocks;
  // "改到八点半" is in the evening, too, where it was nine in the evening.
  const from = said.part
    ? 60 * said.part.from
    : old
      ? Math.max(0, Math.min(HALF_A_DAY, old.clock - HALF_A_DAY / 2))
      : 60 * (before.part?.from ?? 0);
  const isSettled = !!said.part || ((!!old || !!before.part) && !said.days.length);
  // What is moved takes as long as before.
  const named = said.clocks.map((one) => ({ ...one, minutes: one.minutes ?? old?.minutes }));
  const read = (named.length ? named : before.clocks).map((one) => {
    if (!isSettled || !(one.isOpen || (said.part && !said.clocks.length))) return one;
    const [clock, usual = clock] = [within(one.clock, from), said.part?.usual];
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

export const BREAK = /[\s，,。；;！!？?、]+/;
/** Only leads to what follows: "明天的安排：" */
const HEADING = /[^\s，,。；;！!]*[:：]/g;
/** Says when something is: "笔试时间：1月2日上午9点". */
const HEADS_TIME = /的?(?:时间|日期)[:：]/g;

/** The times that say when, and not what: "今晚十点复习明天的课" has one. */
function timesOf(said: string, named: Time[]) {
  const times: Time[] = [];
  let end = 0;
  for (const time of named) {
    // "请三天假", "整理一周笔记"
    const isOfWords = !time.every && /^[^\s，,。的吧]/.test(said.slice(time.end));
    if (time.lasts && !time.day && isOfWords) continue;
    const last = times.at(-1);
    const [clause = ''] = said
      .slice(last?.end ?? 0, time.index)
      .split(BREAK)
      .slice(-1);
    const { isCalled } = namedIn(clause);
    const isTold = isCalled && time.day !== undefined && last?.clock !== undefined;
    const isOfTitle = end === time.index || isTold;
    if (last && isOfTitle) end = time.end;
    else times.push(time);
  }
  return times;
}

type Piece = { times: Time[]; title: string; isCalled: boolean };
/** A message divided where a time begins something new; what stands before the first time has none. */
function piecesIn(said: string, named: Time[]) {
  let piece: Piece = { times: [], title: '', isCalled: false };
  const pieces = [piece];
  /** Whether the words name what is to be then. */
  function add(clause: string, isLoose = false) {
    const { name, isCalled, isAside, isMore } = namedIn(clause);
    const isOnlyThis = isCalled && !piece.isCalled;
    // "明天下午开会 时间两点 地点三教"
    const { title = '', times = [] } = pieces.at(-2) ?? {};
    const isGiven = !!piece.title || (!!title && !times.some(({ clock }) => clock !== undefined));
    if (name && piece.title.includes(name)) return true;
    piece.isCalled ||= isCalled && (!!name || !isLoose);
    if (!name || (isLoose && !isOnlyThis && (isGiven ? !isMore : isAside))) return false;
    piece.title = isOnlyThis || !piece.title ? name : `${piece.title}${isLoose ? '，' : ''}${name}`;
    return true;
  }
  const times = timesOf(said, named);
  for (const [place, time] of [...times, undefined].entries()) {
    const gap = said
      .slice(times[place - 1]?.end ?? 0, time?.index)
      .replace(HEADS_TIME, ' ')
      .replace(HEADING, ' ')
      .replace(LEADS_TO_END, '');
    const clauses = gap.split(BREAK);
    const [isHead, isApart] = [piece === pieces[0], clauses.length > 1];
    // What stands right before a time belongs to it: "取快递明天三点", "我妈1月3日过生日".
    const lead = time && (isHead || isApart) ? clauses.pop() : '';
    // "没打完就发了 买铅笔"
    const telling = clauses.filter((clause) => !/^没.*了$/.test(clause));
    const isNamed = telling.map((clause, place) => add(clause, place > 0)).some(Boolean);
    if (!time) break;
    const isMore = time.minutes !== undefined || !!time.lasts || !!time.times || isEnd(said, time);
    // "上午十点半 提前一天晚上八点提醒我收拾行李"
    const isOther = time.shift && times[place + 1]?.clock !== undefined;
    if (isHead || isOther || (!isMore && (isNamed || namedIn(lead ?? '').name))) {
      piece = { times: [], title: '', isCalled: false };
      pieces.push(piece);
    }
    piece.times.push(time);
    // "考试十一点半结束" only tells when.
    if (!isMore || !piece.title) add(lead ?? '');
  }
  return pieces;
}

export const hasDay = ({ days, every }: When) => days.length > 0 || !!every;
/** Both name a day, or both an hour. */
const isAlike = (one: When, other: When) =>
  (hasDay(one) && hasDay(other)) || (one.clocks.length > 0 && other.clocks.length > 0);

/** "高铁是下午一点的", "八点就得到场" */
const OF_BEFORE = /是\||\|就/;
/** Takes the place of what was said before: "九点提醒我抢票，八点五十五吧", "明天下雨，改后天". */
const SETTLES = /[改换][成到]?\||\|吧/;
/** What one message says is to stand in the calendar. */
function thingsIn(message: string, isOffered: boolean): Named[] {
  const { named, words: said } = toldIn(message, isOffered);
  const [head, ...pieces] = piecesIn(said, named);
  if (!pieces.length) return head?.title ? [{ ...head, whens: [] }] : [];
  // "考试前一天提醒我打印准考证，1月3日考试"
  if (pieces[0]?.times.some(({ shift }) => shift) && !pieces[0].times.some(({ day }) => day))
    pieces.reverse();
  const [first] = pieces;
  // "吃药，每天早上八点提醒我"; "提醒我买生日礼物，1月4日是她生日" tells with the day only why.
  const isOfHead = head?.isCalled && !pieces.some(({ isCalled }) => isCalled);
  if (head?.title && first && (!first.title || isOfHead))
    Object.assign(first, { ...head, times: first.times });
  const things: Named[] = [];
  let last = NEVER;
  for (const { times, ...piece } of pieces) {
    const whens = whensIn(said, times).map((when) => {
      const { days, every, step, clocks } = last;
      last = changed({ days, every, step, clocks: when.shift || when.isSame ? clocks : [] }, when);
      return last;
    });
    const before = things.at(-1);
    const [when = NEVER] = whensIn(said, times);
    // "2号回学校，高铁是下午1点的" tells the hour of what was named.
    const around = `${said.slice(0, times[0]?.index)}|${said.slice(times.at(-1)?.end)}`;
    const isOfBefore = OF_BEFORE.test(around) && !before?.whens.some(({ clocks }) => clocks[0]);
    if (before?.title && piece.title && isOfBefore && /\|就/.test(around)) before.title += `，${piece.title}`;
    if (!before || (piece.title && !isOfBefore)) things.push({ ...piece, whens });
    // "周五交表 周四晚上提醒我"
    else if (!before.title || (piece.isCalled && !ADDS.test(around) && hasHour(when))) before.whens = whens;
    // "19:45 宣讲会，提前一刻钟叫我", "明天早上吃药，每天都提醒"
    else if (
      when.shift || (when.every && !hasHour(when))
        ? !ADDS.test(around)
        : SETTLES.test(around) || !before.whens.some((one) => isAlike(one, when))
    )
      before.whens = before.whens.map((one) => changed(one, when));
    else before.whens.push(...whens);
  }
  // What is said before "八点提醒我出门" only tells why.
  const called = things.findIndex(({ isCalled, title }) => isCalled && title);
  return things.filter(
    ({ isCalled, whens }, place) => called < 0 || isCalled || (place > called && whens.some(hasHour)),
  );
}

export const DECLINES =
  /算了|不用|不必|不需要|不?要了|^不?要?[了吧。！!]*$|(?:别|不要|不用)再?(?:提醒|[叫喊催])|取消|撤[销回掉]|删[了掉除]?|去掉|不[加写记排]了?|不[去想]了?|再说|改天|下次吧|没必要/;
/** Whether a message that declines something means what has this title: "快递那个不用了". */
export function isNamedIn(message: string, title: string) {
  const [declined = message] = message.split(BREAK).filter((clause) => DECLINES.test(clause));
  const { name } = namedIn(declined.replace(DECLINES, ' '));
  return !!name && !!title && (title.includes(name) || name.includes(title));
}

export const CORRECTS =
  /^[啊哦诶哎呃\s，,]*(?:不|是|还是|改|换|应该|[记说搞弄写看]?错)|[改挪换调推](?:一?下|[到成])/;
/** "不是身份证，是户口本", "是李老师不是王老师", "打错了 投简历" */
const IS_WRONG = /不是([^\s，,。]+?)(?=而?是|[改换]成|[\s，,。]|$)/;
const IS_RIGHT = /(?:^|[\s，,。对错了啊])(?:应该|而)?(?:是|[改换]成?)([^\s，,。]+)|错了[\s，,]+([^\s，,。]+)/;
/** What a correction says in place of what; that may be left to be found. */
function swapIn(said: string) {
  const [, old, now] = /^\s*([^\s，,。]+?)[改换]成([^\s，,。]+)/.exec(said) ?? [];
  if (old && now) return [old, now].map((text) => namedIn(text).name);
  const [not = '', wrong = ''] = IS_WRONG.exec(said) ?? [];
  const rest = said.replace(not, ' ');
  const [, is, then] = IS_RIGHT.exec(rest) ?? [];
  return [wrong, is ?? then ?? (wrong && rest)].map((text) => namedIn(text).name);
}

/**
 * A title with one part of it put right: what is most like that, as 高铁票 is like 机票 and 班会 like 组会, or else its
 * last word.
 */
function corrected(title: string, wrong: string, right: string) {
  if (wrong && title.includes(wrong)) return title.replace(wrong, right);
  const words = typedWordsOf(title).map(({ word, tag }, place, all) => {
    const from = sum(all.slice(0, place).map(({ word }) => word.length));
    return { kind: tag[0], from, to: from + word.length };
  });
  const put = (from = 0, to = title.length) => title.slice(0, from) + right + title.slice(to);
  const likeAt = (from: number) =>
    [...right].filter((letter, place) => title[from + place] === letter).length;
  const [like = 0] = [...title]
    .map((_, from) => from)
    .sort((one, other) => likeAt(other) - likeAt(one) || other - one);
  const end = like + right.length;
  // Names are put right whole; what is taken for a verb may be two words.
  const nameAt = (at: number) => words.find(({ kind, from, to }) => kind !== 'v' && from < at && to > at);
  if (likeAt(like)) return put(nameAt(like)?.from ?? like, nameAt(end)?.to ?? end);
  return put(words.at(-1)?.from);
}
/** "前面那个记一下就行", "最后一个不用了" */
const OF_PLACE = /(?:前面|第一|后面|最后)[那一]?个[^\s，,]*(?:就[行好]|不[用要])/;
const ADDS_MORE = /(?:^|[\s，,。；;！!])(?:顺便)?(?:还[要有]|再[加记]|另外)/;
/** "明天八点提醒我晨跑 不对 改后天", "改成十点半吧，再加一条下午三点拿报告" */
const ANEW = new RegExp(`(?<=.)(?=不对|[啊哦哎]不[\\s，,]|${OF_PLACE.source}|${ADDS_MORE.source})`);
const ADDS = /也|再[加来叫]|加一?[个条次]/;

/**
 * What is to stand in the calendar after one more message, which may only name what was missing or is to change; nothing
 * where it speaks of something else.
 */
export function thingsAfter(things: Thing[], message: string): Thing[] | undefined {
  const [first = '', ...corrections] = message.split(ANEW);
  if (corrections.length) {
    const after = [first, ...corrections].reduce((all, said) => thingsAfter(all, said) ?? all, things);
    return after === things ? undefined : after;
  }
  const [ofPlace] = OF_PLACE.exec(message) ?? [];
  if (ofPlace && things.length > 1) {
    const meant = /^(?:前面|第一)/.test(ofPlace) ? things[0] : things.at(-1);
    return things.filter((one) => (one === meant) === /就[行好]/.test(ofPlace));
  }
  const { refused, untimed } = toldIn(message, things.length > 0);
  const said = thingsIn(message, things.length > 0);
  if (!things.length) return said.map((one) => ({ ...one, free: refused }));
  const isTimed = said.some(({ whens }) => whens.length);
  const left = things.filter(({ title }) => !isNamedIn(message, title));
  if (DECLINES.test(message) && !isTimed && left.length && left.length < things.length) return left;
  const [wrong = '', right = ''] = swapIn(untimed);
  const isOther = !!right && things.some(({ title }) => title.includes(wrong));
  const named = isOther
    ? things.map((one) => ({
        ...one,
        title: one.title.includes(wrong) ? corrected(one.title, wrong, right) : one.title,
      }))
    : things;
  if (isOther && !isTimed) return named;
  if (!said.length && !refused.length) return;
  const isMoved = said.some(({ whens }) => whens.some(hasDay));
  // "晚上那次不要了"
  const isLeft = ({ clock: at }: When['clocks'][number]) =>
    !refused.some(
      ({ clock, part, day, on, every }) =>
        !(day ?? on ?? every) &&
        (clock ?? (part && Math.abs(at - (part.usual ?? EVENING)) < FAR && at)) === at,
    );
  let all = named.map((one) => ({
    ...one,
    free: isMoved ? refused : [...one.free, ...refused],
    whens: one.whens.map((when) => {
      const clocks = isTimed ? when.clocks : when.clocks.filter(isLeft);
      return { ...when, clocks: clocks.length ? clocks : when.clocks };
    }),
  }));
  let isMeant = refused.length > 0;
  const [corrects, adds] = [
    refused.length > 0 || CORRECTS.test(message),
    ADDS_MORE.test(message) || namedIn(message).asks,
  ];
  for (const { title: named, whens } of said) {
    // "签证改到十一点"
    const title = named.replace(/[改挪换调推]+[到至成]?$/, '');
    // "取快递" – "明天下午去取"
    const isOf = (one: Thing) =>
      !one.title || one.title.includes(title.replace(/^[去来]/, '')) || title.includes(one.title);
    const isKnown = all.some(isOf);
    if (!isKnown && !(corrects && whens.length) && !adds) continue;
    isMeant = true;
    const { shift: _shift, ...last } = all.at(-1)?.whens[0] ?? NEVER;
    // "后天早上要赶飞机" – "五点叫我起来"
    if (!isKnown && !corrects)
      all.push({
        title,
        whens: (whens.length ? whens : [NEVER]).map((when) => changed(hasDay(when) ? NEVER : last, when)),
        free: [],
      });
    else
      all = all.flatMap((one) =>
        isKnown && !isOf(one)
          ? one
          : moved({ ...one, title: title.startsWith(one.title) ? title : one.title }, whens, message),
      );
  }
  if (isMeant) return all;
  // "六点店关门了，提前半小时"
  const last = message.search(/(?<=[\s，,。；;！!]+)[^\s，,。；;！!]+$/);
  return last > 0 ? thingsAfter(things, message.slice(last)) : undefined;
}

/** One of the things, once a message has said when else it is to be. */
function moved(one: Thing, whens: When[], message: string): Thing[] {
  const [first = NEVER] = whens;
  // "周三改成八点", of "工作日七点"
  const some = first.days.flatMap(({ on = [] }) => on);
  const all = one.whens.flatMap(({ every = [] }) => every);
  if (!first.begins && some.length && some.length < all.length && some.every((day) => all.includes(day))) {
    const then = changed({ ...NEVER, ...one.whens[0], days: [], every: some }, { ...first, days: [] });
    return [
      { ...one, free: [...one.free, { on: some }] },
      { ...one, whens: [then] },
    ];
  }
  const changes = whens.flatMap((when) =>
    one.whens.length ? one.whens.map((old) => changed(old, when)) : when,
  );
  const isMore = !changes.length || (ADDS.test(message) && !first.shift);
  return [{ ...one, whens: [...(isMore ? one.whens : []), ...changes] }];
}
