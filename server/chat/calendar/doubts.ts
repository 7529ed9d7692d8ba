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

/** "取消", "停两周" */
const OFF = /取消|停(?![电水车机])|[删撤免歇推退]|[去拿]掉|作废|请假|算了|[空腾]出来|休息|跳过/;
/** "不去了", "没法上", "去不了" */
const NOT = /(?:(?<![到赶])不(?:用|能|想|再)?|没法|别|莫|[去来上]不)(\p{Script=Han}{0,4})/gu;
const GO = /^(?:去|来|要|行|成|参加|安排|排|学|做|开|办|上|用|到|需要|了|成)*[了吧啊呀哦啦的]*$/;
/** "周四的会取消了 可以学了" */
const FREE_AGAIN = /可以[^，,\s]{0,2}[学练去上]|照常|有空了/;
/** Whether a message plainly calls something off, and doesn't only say what isn't done then: "吉他课不用带琴", "考试那天不上班". */
export const callsOff = (said: string, { title, subject = '' }: Standing) =>
  !FREE_AGAIN.test(said) &&
  (OFF.test(said) ||
    [...said.matchAll(NOT)].some(
      ([, verb = '']) =>
        GO.test(verb) || [...verb].some((one) => !GO.test(one) && (title + subject).includes(one)),
    ));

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
