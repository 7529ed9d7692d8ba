import { KIND } from './marks';

/** "一、单选题", "A1型题", "抢答题（答对加10分）" */
const SMALL = new RegExp(
  [
    '^[一二三四五六七八九十]{1,3}\\s*[、.．:：]',
    // None of these is an option.
    '^[A-H]\\s*[、.．]\\s*\\S',
    '^[【[(（]?[A-DX]\\d?(?:/[A-D]\\d?)?\\s*型题',
    `^[【[(（]?(?:[(（]?[一二三四五六七八九十]+[)）]\\s*)?${KIND}题?(?:[】\\])）(（:：]|$)`,
    '^\\p{Script=Han}{1,8}题\\s*(?:[(（].*)?$',
  ].join('|'),
  'u',
);
/** "第一章", "Part II" */
const LARGE =
  /^(?:第\s*[一二三四五六七八九十\d]{1,3}\s*(?:大题|部分|[章节卷篇]|单元)|(?:P(?:art|ART)|Teil|S(?:ection|ECTION)|U(?:nit|NIT))\s+[\dA-Z]+\b)/u;
/** "案例一" below "三、案例分析题" */
const CASE =
  /^(?:案例|材料|资料|情[境景])\s*[（(]?(?:[一二三四五六七八九十]{1,2}|\d{1,2})[)）]?\s*(?:[:：]|$)/;
export const HEADING = new RegExp(`${SMALL.source}|${LARGE.source}|${CASE.source}`, 'u');
const NOTICE =
  /^(?:\S{0,6}注意事项|[答考]\S{1,3}须知|答题要求|填写说明|(?:听力|录音)(?:材料|原文|文字))[^:：]{0,8}[:：]?$/;
/** A small heading leaves the large one above it. */
export function titlesBelow(titles: string[], heading: string) {
  const lower = CASE.test(heading) ? [CASE] : SMALL.test(heading) ? [SMALL, CASE] : undefined;
  const over = titles.filter((title) => !lower?.some((like) => like.test(title)) && !NOTICE.test(title));
  return [...(lower ? over : []), heading];
}
