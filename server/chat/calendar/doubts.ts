import type { Standing } from './standing';

/** "下雨的话就改到周二": nobody here knows whether it will; "后天也不练了？" only asks, and "会取消了 可以学了" frees a day. */
const DEPENDS =
  /可以[^，,\s]{0,2}[学练去上]|可能|说不定|也许|没准|[怕恐]|担心|估计|如果|要是|万一|假如|的话|(?<![今明后前昨那两三几每])天就|时候?就|照常|有空了|^[^能可帮请麻]*[吗？?]\s*$/;
/** "取消", "停两周" */
const OFF = /取消|停(?![电水车机])|[删撤免歇推退]|[去拿]掉|作废|请假|算了(?!吧?$)|[空腾]出来|休息|跳过/;
/** "不去了", "没法上", "去不了" */
const NOT = /(?:(?<![到赶])不(?:用|能|想|再)?|没法|别|莫|[去来上]不)(\p{Script=Han}{0,4})/gu;
const GO = /^(?:去|来|要|行|成|参加|安排|排|学|做|开|办|上|用|到|需要|了|成)*[了吧啊呀哦啦的]*$/;
/** Whether a message plainly calls something off, and doesn't only say what isn't done then: "吉他课不用带琴", "考试那天不上班". */
export const callsOff = (said: string, { title, subject = '' }: Standing) =>
  !DEPENDS.test(said) &&
  (OFF.test(said) ||
    [...said.matchAll(NOT)].some(
      ([, verb = '']) =>
        GO.test(verb) || [...verb].some((one) => !GO.test(one) && (title + subject).includes(one)),
    ));
