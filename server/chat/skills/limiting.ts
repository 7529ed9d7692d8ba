import { changed, entriesOn, type Offered, thingsOn } from '../calendar/changes';
import type { Thing } from '../calendar/entries';
import { besideLimits, endOfDay, limitsIn, oftenIn } from '../calendar/limits';
import { datesOf, filled } from '../calendar/slots';
import { planIn } from '../calendar/standing';
import { stepsIn } from '../calendar/things';
import { meantBy } from '../calendar/understanding';
import { read } from '../learnt/read';
import type { Skill, Turn } from '../turn';
import type { Planner } from './planning';

/** The plan that was spoken of last, or the only one there is. */
function planOf({ isOfProposed, proposed, standing }: Turn) {
  if (isOfProposed && proposed && proposed.status !== 'dismissed' && planIn(proposed)) return proposed;
  const plans = standing.filter((one) => planIn(one));
  return plans.length === 1 ? plans[0] : undefined;
}

/** "太多了，一周三次就行": all of a plan then takes turns on these days, at the hour that it mostly has. */
function onlyOn(every: number[], things: Offered[]): Thing[] {
  const [most] = things.toSorted((one, other) => entriesOn(other).length - entriesOn(one).length);
  const all = things.flatMap((one) => entriesOn(one).map(({ date }) => date)).sort();
  const until = most?.slots.days?.until ?? all.at(-1);
  const dates = datesOf({ days: { every, from: all[0], until } });
  if (!most || !dates.length) return things;
  const titles = new Set(things.map(({ slots }) => slots.title));
  return [...titles].map((title) => ({ own: [], slots: { ...most.slots, title, days: { dates, until } } }));
}

/** What a message that sets limits to a plan makes of it, with what else it says of that. */
function limited(turn: Turn) {
  const { message, isOfProposed } = turn;
  const of = turn.files.length ? undefined : planOf(turn);
  const all = of ? thingsOn(of) : [];
  // "英语每天最多半小时" is said of one subject.
  if (!of || all.some(({ slots: { title } }) => title && message.includes(title))) return;
  const limits = limitsIn(message);
  const often = oftenIn(message);
  const isEarlier = all.some(({ slots: { hours = [undefined] } }) =>
    hours.some((hour) => Number.isFinite(endOfDay(limits, hour?.clock))),
  );
  if (!limits.most && !limits.isOneADay && !isEarlier && !(often && all.length > 1)) return;
  // "晚上10点以后睡觉好吗" only asks.
  const isOfPlans = isOfProposed || /^(?:plan|entry|remind)$/.test(read(message).wish);
  if (!isOfPlans || !/^(?:changes|declines|adds|plan)$/.test(read(message, 'plan').wish)) return;
  const beside = besideLimits(message);
  const more = beside ? meantBy({ ...turn, message: beside }) : undefined;
  if (beside && more?.does !== 'change') return;
  // "每天最多一小时", of one subject alone, says how long that takes.
  const isOne = new Set(all.map(({ slots }) => slots.title)).size === 1;
  let things = (often ? onlyOn(often, all) : all).map(({ slots, own }) => ({
    own,
    slots: isOne && limits.most ? filled(slots, { minutes: limits.most }) : slots,
  }));
  // "周四不行", said with that, is so in each week, as of what is only offered.
  for (const step of more?.does === 'change' ? stepsIn(more.told) : [])
    things = things.flatMap((thing) => changed(thing, step, false));
  return { of, slots: things.map(({ slots }) => slots) };
}

/** "晚上10点以后不学", "每天只学一科": a plan that was offered, or stands there, is made anew within that. */
export const limiting = (planner: Planner): Skill => ({
  tool: 'plan_study',
  fits: (turn) => !!limited(turn),
  reply(turn) {
    const { slots = [], of } = limited(turn) ?? {};
    return planner.offer(turn, slots, of);
  },
});
