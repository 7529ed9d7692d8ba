import { sum } from '@/lib/sum';
import { typedWordsOf } from '../../making/study/words';
import { read, type Told } from '../learnt/read';
import { EVENING, type Time } from './times';
import { changed, FAR, hasDay, hasHour, isEnd, NEVER, type When, whensIn } from './whens';

/** Something that is to stand in the calendar, as far as it was said. */
export type Thing = {
  title: string;
  whens: When[];
  /** Then it isn't to be: "周末不用". */
  free: Pick<Time, 'day' | 'on' | 'every'>[];
};

type Named = Pick<Thing, 'title' | 'whens'>;

/** Whatever stands between two times that belong together. */
const TOGETHER = /^(?:[\s，,、/~～—-]|和|跟|及|还有|再|[到至起从]|开始)*$/;
const BREAK = /[\s，,。；;！!？?、：:]/;
const CALLS = /提醒|[叫喊催]|告诉/;
const ALSO = /再|[还也又都]|另外/;
/** "再来个七点的" */
const ONE_MORE = /再[来加定设弄]|另外|还有/;
const isHour = ({ clock, clocks }: Time) => clock !== undefined || !!clocks;
const isDay = ({ day, every, lasts }: Time) => day !== undefined || (!!every && !lasts);

/** The things that a message names, each with its times in their order. */
function namedIn({ said, untimed, wish, parts }: Told) {
  const things: { title: string; times: Time[]; end: number }[] = [];
  function begin(title = '') {
    const thing = { title, times: [], end: 0 };
    things.push(thing);
    return thing;
  }
  let last: (typeof things)[number] = begin();
  /** "我八点上班，七点叫我起床", "周五交表 周四提醒我", "七点叫我起床，算了七点半": the later one counts. */
  function isOver(before: Time, time: Time) {
    const isAlike = (isHour(before) && isHour(time)) || (isDay(before) && isDay(time));
    const between = untimed.slice(before.end, time.index);
    const [next = ''] = said.slice(time.end).split(BREAK);
    const isCalled = !CALLS.test(said.slice(0, time.index)) && CALLS.test(next);
    const isSaidAnew = next.length < 2 && !isEnd(said, time) && !ALSO.test(between);
    return (
      isAlike &&
      !TOGETHER.test(between) &&
      !ONE_MORE.test(between) &&
      (!last.title || wish === 'changes' || isCalled || isSaidAnew)
    );
  }
  /** "九点半提醒我给充电宝充电 明天路上要用" tells why, and not when else. */
  function isReason({ index, end }: Time) {
    const from = index - (/[^\s，,。；;]*$/.exec(said.slice(0, index))?.[0].length ?? 0);
    const to = end + (/^[^\s，,。；;]*/.exec(said.slice(end))?.[0].length ?? 0);
    const within = parts.filter((part) => part.index >= from && part.end <= to);
    const rest = untimed.slice(from, to).replaceAll(' ', '');
    const isWhole = !!last.title && last.end <= from && last.times.some(isHour);
    return (
      isWhole &&
      rest.length > 1 &&
      within.every(({ time }) => time) &&
      !/[改换]|提醒|[叫喊催]/.test(rest) &&
      !ALSO.test(rest)
    );
  }
  /** "前一天晚上叫我别吃宵夜" */
  const isOfNext = (place: number) =>
    parts.slice(place + 1).find(({ is, time }) => is === 'thing' || (time && isDay(time)))?.is === 'thing';
  for (const [place, { is, text, time, index, end, goesOn }] of parts.entries()) {
    if (is === 'never' || is === 'wrong') continue;
    if (time && !time.shift && !time.isSame && !isEnd(said, time) && isReason(time)) continue;
    const { title, times } = last;
    const hours = times.filter(isHour).length;
    if (time) {
      const next = parts.slice(place + 1).find(({ is }) => is === 'thing');
      const isApart = BREAK.test(said.slice(last.end, index)) || hours > 0;
      // "后天九点面试，提前一天也提醒我"
      if (title && time.shift && /^[^\s，,]{0,3}也/.test(said.slice(end))) last = begin(title);
      // "下周三考试，提前一天叫我准备手套" tells of the exam only when that is.
      else if (title && time.shift && !hours && isOfNext(place)) last.title = '';
      // "取票周三，还书周四", but not "30号考科三，八点就要排队"
      else if (
        title &&
        times.length &&
        next &&
        !next.goesOn &&
        isApart &&
        !(time.minutes && last.end === index) &&
        (isDay(time) || hours) &&
        !isEnd(said, time)
      )
        last = begin();
      last.times = [...last.times.filter((one) => !isOver(one, time)), time];
      continue;
    }
    const isSame = goesOn || (times.at(-1)?.day === undefined && hours === 1 && times.some(isDay));
    if (title && (times.at(-1)?.index ?? 0) > last.end && !isSame) last = begin();
    // "背十分钟分录" is one.
    const isWithin = times.at(-1)?.index === last.end && times.at(-1)?.end === index;
    const between = last.title && !goesOn && !isWithin ? '，' : '';
    Object.assign(last, { title: last.title + between + text.trim(), end });
  }
  return things.filter(({ title, times }) => title || times.length);
}

/** What a message says is to stand in the calendar; what it doesn't say of one thing holds from the one before. */
function thingsIn(told: Told): Named[] {
  let last = NEVER;
  return namedIn(told).map(({ title, times }) => {
    const whens = whensIn(told.said, times).map((when) => {
      const { days, every, step, clocks } = last;
      const isThen = when.shift || when.isSame || !times.length;
      last = changed({ days, every, step, clocks: isThen ? clocks : [] }, when);
      return last;
    });
    return { title, whens: times.length || hasDay(last) || hasHour(last) ? whens : [] };
  });
}

/** Whether two names may be of the same thing: "取快递", "快递". */
const isAlike = (one: string, other: string) => !one || !other || one.includes(other) || other.includes(one);

/** "前面那个记一下就行", "最后一个不用了" */
const OF_PLACE = /(?:前面|第一|后面|最后)[那一]?个[^\s，,]*(?:就[行好]|不[用要])/;
function placed(things: Thing[], said: string) {
  const [ofPlace] = OF_PLACE.exec(said) ?? [];
  if (!ofPlace || things.length < 2) return;
  const meant = /^(?:前面|第一)/.test(ofPlace) ? things[0] : things.at(-1);
  return things.filter((one) => (one === meant) === /就[行好]/.test(ofPlace));
}

/** "再加一个七点的", "还有后天下午两点开会" */
function withMore(things: Thing[], { title, whens }: Named, free: Thing['free']): Thing[] {
  const known = title ? things.find((one) => one.title && isAlike(one.title, title)) : things.at(-1);
  const { shift: _shift, ...last } = things.at(-1)?.whens[0] ?? NEVER;
  const then = (whens.length ? whens : [NEVER]).map((when) =>
    changed(hasDay(when) && hasHour(when) ? NEVER : last, when),
  );
  if (!known) return things.concat({ title, whens: then, free });
  const more = { ...known, title: title.includes(known.title) ? title : known.title };
  // "明天提醒我买" – "没打完，买铅笔，下午五点"
  const isOpen = !known.whens.some(({ clocks }) => clocks.length);
  const all = isOpen ? moved(more, whens) : [{ ...more, whens: [...more.whens, ...then] }];
  return things.flatMap((one) => (one === known ? all : one));
}

/** All that a message says of what is wrong in a title: "不是体检报告". */
function wholeOf({ said }: Told, wrong: string, title: string) {
  const end = said.indexOf(wrong) + wrong.length;
  let from = end - wrong.length;
  while (wrong && from > 0 && title.includes(said.slice(from - 1, end))) from--;
  return said.slice(from, end);
}

/** "晚上那次不要了", "周末不用" */
function freed(one: Thing, free: Time[]): Thing {
  const isLeft = ({ clock: at }: When['clocks'][number]) =>
    !free.some(
      ({ clock, part, day, on, every }) =>
        !(day ?? on ?? every) &&
        (clock ?? (part && Math.abs(at - (part.usual ?? EVENING)) < FAR && at)) === at,
    );
  const whens = one.whens.map((when) => {
    const clocks = when.clocks.filter(isLeft);
    return { ...when, clocks: clocks.length ? clocks : when.clocks };
  });
  return { ...one, free: [...one.free, ...free], whens };
}

/** "改成十点半吧，再加一条下午三点拿报告" */
const ADDS = /(?<=.)(?=再[加记来]|另外|还有)/;

/** What is to stand in the calendar after one more message; nothing where that changes nothing. */
export function thingsAfter(things: Thing[], told: Told): Thing[] | undefined {
  const { said, wish, parts } = told;
  const [first = '', ...more] = things.length ? said.split(ADDS) : [said];
  if (more.length && parts.some(({ end }) => end <= first.length))
    return [first, ...more].reduce<Thing[] | undefined>(
      (all = [], text) => thingsAfter(all, read(text, 'reminder')) ?? all,
      things,
    );
  const free = parts.flatMap(({ is, time }) => (is === 'never' && time ? time : []));
  const named = thingsIn(told);
  if (!things.length) {
    const all = named.map((one) => ({ ...one, free }));
    return placed(all, said) ?? (all.length ? all : undefined);
  }
  // "领工装不用了"
  const isDeclined = wish === 'declines';
  const spoken = isDeclined ? things.find(({ title }) => title && said.includes(title))?.title : undefined;
  const wrong =
    spoken ?? parts.find(({ is }) => is === 'wrong' || (isDeclined && is === 'thing'))?.text ?? '';
  const others =
    wrong && (isDeclined || !named.length) ? things.filter(({ title }) => !isAlike(title, wrong)) : [];
  const left = placed(things, said) ?? (others.length && others.length < things.length ? others : undefined);
  if (left) return left;
  if (wish === 'remind' || wish === 'adds')
    return named.reduce<Thing[]>((all, one) => withMore(all, one, free), things);
  if (!named.length) return free.length ? things.map((one) => freed(one, free)) : undefined;
  const isMoved = named.some(({ whens }) => whens.some(hasDay));
  // "周三改成八点" leaves the other days of what is on each, and "周日有饭局，提到下午四点" tells why.
  const isOfHour = !isMoved && named.some(({ whens }) => whens.some(hasHour));
  const days = isOfHour ? free.filter(({ on }) => on) : [];
  const whensOf = (one: Thing, whens: When[]) =>
    days.length && one.whens.some(({ every }) => every) ? whens.map((when) => ({ ...when, days })) : whens;
  return named.reduce<Thing[]>(
    (all, { title, whens }) => {
      const isOf = (one: Thing) => isAlike(one.title, wrong || title);
      const isKnown = all.some(isOf);
      return all.flatMap((one) =>
        isKnown && !isOf(one)
          ? one
          : moved(
              { ...one, title: corrected(one.title, wholeOf(told, wrong, one.title), title) },
              whensOf(one, whens),
            ),
      );
    },
    things.map((one) => ({ ...one, free: isMoved ? free : isOfHour ? one.free : [...one.free, ...free] })),
  );
}

/**
 * A title with one part of it put right: what is most like that, as 高铁票 is like 机票 and 班会 like 组会, or else its
 * last word.
 */
function corrected(title: string, wrong: string, right: string) {
  if (!right || (!wrong && title.includes(right))) return title;
  if (!title || right.includes(title)) return right;
  if (wrong && title.includes(wrong)) return title.replace(wrong, right);
  const isDone = (text: string) => typedWordsOf(text)[0]?.tag === 'v';
  if (isDone(title) && isDone(right) && !title.includes(right[0] ?? '')) return right;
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

/** One of the things, once a message has said when else it is to be. */
function moved(one: Thing, whens: When[]): Thing[] {
  const [first = NEVER] = whens;
  // "周三改成八点", of "工作日七点"
  const some = first.days.flatMap(({ on = [] }) => on);
  const all = one.whens.flatMap(({ every = [] }) => every);
  // "周四要值班 换成周五", of each Tuesday and Thursday
  const on = one.free.some(({ on = [] }) => on.some((day) => all.includes(day))) ? [...all, ...some] : [];
  if (some.length && on.length)
    return [{ ...one, whens: one.whens.map((old) => changed(old, { ...first, days: [{ on }] })) }];
  if (
    hasHour(first) &&
    !first.begins &&
    some.length &&
    some.length < all.length &&
    some.every((day) => all.includes(day))
  ) {
    const then = changed({ ...NEVER, ...one.whens[0], days: [], every: some }, { ...first, days: [] });
    return [
      { ...one, free: [...one.free, { on: some }] },
      { ...one, whens: [then] },
    ];
  }
  const changes = whens.flatMap((when) =>
    one.whens.length ? one.whens.map((old) => changed(old, when)) : when,
  );
  return [{ ...one, whens: changes.length ? changes : one.whens }];
}
