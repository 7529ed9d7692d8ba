import { isDeepStrictEqual } from 'node:util';
import type { Standing } from './standing';
import { timesIn } from './times';
import { hasDay, isThen, saysWhen, type When, whensIn } from './whens';

const without = (some: Standing[], others: Standing[]) =>
  some.filter((one) => !others.some((other) => isDeepStrictEqual(one, other)));

/**
 * Whether all that changes in the calendar is plainly what a message names: one thing, all of one, or what is on the days
 * and at the hours of which it speaks. Whatever else a message seems to mean is shown before it is done.
 */
export function isNamedIn(said: string, before: Standing[], after: Standing[]) {
  const [gone, news] = [without(before, after), without(after, before)];
  if (gone.length < 2 && news.length < 2) return !!gone.length || !news.length;
  const whens = whensIn(said, timesIn(said), true).filter(saysWhen);
  const days = whens.filter(hasDay);
  const areOn = (all: Standing[], some: When[]) =>
    all.length > 0 && all.every((one) => some.some((when) => isThen({ ...when, minutes: undefined })(one)));
  const onDays = days.map((when) => ({ ...when, clocks: [], part: undefined }));
  if (days.length) {
    // "学到1月3号", "从周五开始"
    const last = days.flatMap(({ until, days }) => until ?? days.at(-1)?.day ?? []).at(-1) ?? '';
    const isCut = gone.every(({ date }) => date > last) || gone.every(({ date }) => date < last);
    const isLonger = !gone.length && news.every(({ date }) => date <= last);
    return areOn(gone, onDays) || areOn(after, onDays) || (!news.length && isCut) || isLonger;
  }
  const titles = new Set(gone.map(({ title }) => title));
  const areAll = before.every((one) => !titles.has(one.title) || gone.includes(one));
  return (areAll && (!news.length || news.length === gone.length)) || areOn(gone, whens);
}
