import { changed, thingsOn } from '../calendar/changes';
import type { Thing } from '../calendar/entries';
import { besideLimits, endOfDay, limitsIn } from '../calendar/limits';
import { filled } from '../calendar/slots';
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

/** What a message that sets limits to a plan makes of it, with what else it says of that. */
function limited(turn: Turn) {
  const of = turn.files.length ? undefined : planOf(turn);
  if (!of) return;
  const limits = limitsIn(turn.message);
  const all = thingsOn(of);
  const isEarlier = all.some(({ slots: { hours = [undefined] } }) =>
    hours.some((hour) => Number.isFinite(endOfDay(limits, hour?.clock))),
  );
  if (!limits.most && !limits.isOneADay && !isEarlier) return;
  // "晚上10点以后睡觉好吗" only asks.
  const { wish } = read(turn.message, turn.isOfProposed ? 'plan' : '');
  if (!/^(?:changes|declines|adds|plan|entry)$/.test(wish)) return;
  const message = besideLimits(turn.message);
  const more = message ? meantBy({ ...turn, message }) : undefined;
  if (message && more?.does !== 'change') return;
  // "每天最多一小时", of one subject alone, says how long that takes.
  const isOne = new Set(all.map(({ slots }) => slots.title)).size === 1;
  let things: Thing[] = all.map(({ slots, own }) => ({
    own,
    slots: isOne && limits.most ? filled(slots, { minutes: limits.most }) : slots,
  }));
  for (const step of more?.does === 'change' ? stepsIn(more.told) : [])
    things = things.flatMap((thing) => changed(thing, step, of.status === 'confirmed'));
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
