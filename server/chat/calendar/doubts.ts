import { isDeepStrictEqual } from 'node:util';
import type { Standing } from './standing';
import { timesIn } from './times';
import { hasDay, isThen, saysWhen, type When, whensIn } from './whens';

const without = (some: Standing[], others: Standing[]) =>
  some.filter((one) => !others.some((other) => isDeepStrictEqual(one, other)));

/** "学到1月3号", "12月28号之后不跑了" */
const CUTS = /到|[之以]后|起|开始/;
/** Of one thing: whether only that of it changes of which a message speaks. */
function isNamedOf(said: string, before: Standing[], after: Standing[]) {
  const [gone, news] = [without(before, after), without(after, before)];
  // "每天都学点英语" may as well want something beside what is once.
  if (before.length === 1 && after.length > 1) return false;
  if (gone.length < 2 && news.length < 2) return !!gone.length || !news.length;
  const whens = whensIn(said, timesIn(said), true).filter(saysWhen);
  const areOn = (all: Standing[], some: When[]) =>
    all.length > 0 && all.every((one) => some.some((when) => isThen({ ...when, clocks: [] })(one)));
  const days = whens.filter(hasDay).map((when) => ({ ...when, part: undefined }));
  if (!days.length) {
    const areAll = gone.length === before.length && (!news.length || news.length === gone.length);
    return areAll || (news.length <= gone.length && areOn(gone, whens));
  }
  const last = days.flatMap(({ until, days }) => until ?? days.at(-1)?.day ?? []).at(-1) ?? '';
  const isCut =
    CUTS.test(said) && (gone.every(({ date }) => date > last) || gone.every(({ date }) => date < last));
  const isLonger = !gone.length && news.every(({ date }) => date <= last);
  // "改成一三五", "下周一再开始"
  const areOpen = days.filter(({ every, begins, days }) => every || begins || days.some(({ on }) => on));
  return areOn(gone, days) || areOn(after, areOpen) || (!news.length && isCut) || isLonger;
}

/** Whether all that changes is plainly what a message names. Whatever else it seems to mean is shown before it is done. */
export function isNamedIn(said: string, before: Standing[], after: Standing[]) {
  const titles = [...new Set([...before, ...after].map(({ title }) => title))];
  // "洗车换成贴膜"
  if (after.some(({ title }) => !before.some((one) => one.title === title)))
    return isNamedOf(said, before, after);
  return titles.every((title) => {
    const of = (all: Standing[]) => all.filter((one) => one.title === title);
    return isNamedOf(said, of(before), of(after));
  });
}
