import type { ChatCard } from '../records';
import { entriesOf, type Thing, thingsFrom } from './entries';
import type { Offered } from './sessions';
import { asSeries, filled, isThen, type Slots } from './slots';
import { isNamed } from './standing';
import type { Step } from './things';
import { corrected, isAlike } from './titles';

const entriesIn = ({ slots, own }: Thing) => (own.length ? own : entriesOf(slots));
const isAt = (when: Slots[]) => (one: { date: string; timeStart?: string }) =>
  when.some((each) => isThen(each)(one));

const ALL = /[都全]|所有|[两俩三几]个|别的|其[他它余]/;
/**
 * What a step speaks of: what it names, or else what was offered or spoken of last, or what is there at that time. Several
 * where that isn't clear.
 */
export function pointedAt(
  { names, now, next }: Step,
  all: Offered[],
  last: ChatCard | undefined,
  said: string,
) {
  const isOfLast = ({ of }: Offered) => of === last;
  const named = all.filter(
    ({ slots: { title = '' } }) => title && names.some((name) => isAlike(title, name)),
  );
  const isThere = (thing: Offered) => entriesIn(thing).some(isAt(now));
  const near = names.length ? named : all.filter(isOfLast);
  const there = now.length ? near.filter(isThere) : near;
  const elsewhere = now.length && !names.length ? all.filter(isThere) : [];
  const found = there.length ? there : elsewhere.length ? elsewhere : near;
  const titles = new Set(
    found.map(({ of, slots }) => `${slots.title} ${all.findIndex((one) => one.of === of)}`),
  );
  if (titles.size < 2 || names.length > 1 || ALL.test(said)) return { found, isClear: true };
  // Of two that are called the same, either may be meant; else the one that was spoken of last is.
  const areAlike = new Set(found.map(({ slots }) => slots.title)).size === 1;
  const ofLast = found.filter(isOfLast);
  const isOne = names.length > 0 && !areAlike && new Set(ofLast.map(({ slots }) => slots.title)).size === 1;
  return isOne
    ? { found: ofLast, isClear: true }
    : { found, isClear: !names.length && !next.some(({ hours }) => hours) };
}

/** What becomes of something after a step; nothing where all of it is called off. */
export function changed(thing: Thing, { names, now, next }: Step, isWritten: boolean): Thing[] {
  const { slots, own } = thing;
  const all = entriesIn(thing);
  const meant = all.filter(isAt(now));
  const [first] = meant;
  if (!next.length) {
    if (!now.length) return [];
    // "周一不去了" speaks of the next time alone; what is learnt goes on with the next day.
    const isOnce = isWritten && !slots.isPlan && now.length === 1 && now[0]?.on?.length === 1;
    const never = isOnce && first ? [{ dates: [first.date] }] : now;
    const left = { own, slots: filled(slots.isPlan && isWritten ? asSeries(slots) : slots, { never }) };
    return entriesOf(left.slots).length ? [left] : [];
  }
  const after = ({ slots, own }: Thing) =>
    next.map(({ title, ...more }) => ({
      own,
      slots: filled(slots, { ...more, title: title && titleAfter(slots, names[0], title) }),
    }));
  if (!meant.length || meant.length === all.length) return after(thing);
  const others = { own: own.filter((one) => !meant.includes(one)), slots: filled(slots, { never: now }) };
  const each = next.some(({ dates }) => dates)
    ? meant.flatMap((one) => thingsFrom([one]))
    : thingsFrom(meant);
  return [others, ...each.flatMap((one) => after({ ...one, slots: { ...one.slots, isPlan: slots.isPlan } }))];
}
/** "不是去银行 是去人社局" puts right a part of its name. */
const titleAfter = ({ title = '', isPlan }: Slots, wrong = '', right: string) =>
  isPlan || !isNamed({ title }) ? right : corrected(title, wrong, right);
