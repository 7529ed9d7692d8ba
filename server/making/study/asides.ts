import { ITEM, sentencesOf } from './sentences';
import { wordsOf } from './words';

/** A worked example or a case, which is about nothing but itself. */
const EXAMPLE =
  /^例题|^[【(（]?(?:例|案例|练习|解|解析|分析|答|问|思路)\s*[\d一二三四五]*\s*[】)）：:.、．\s]|张三|李四|王五|小[明红刚华李王张]/;

const DAY =
  '今[天晚早]|[明昨后]天|明早|[早中晚]上|中午|周[一二三四五六末日]|下周|[上下]次|[上下]节课|课[前后]|晚自习|回家';
/** What learners write to themselves between what they learn: when, by whom, and what is still to be done. */
const REMARK = new RegExp(
  [
    '^(?:简述|论述|试述|试分析|谈谈)[^，。]{4,}。?$',
    '^\\[[ xX√]?\\]|[！!]$|来着',
    '老师(?:说|讲|强调|让|要求|提醒|画)|必考|常考|爱考|考过|第\\s?\\d+\\s?题|别忘|忘了|记得(?:[带交问写背买复看做]|要)|待[补查]|没[听看弄搞]懂|[抄看背做画]一遍|[背记写]串|反过来$|不会做|[又总老][错忘]|错了|回去[查看问]|随手记',
    `(?:${DAY})[^。：]{0,12}(?:[听补背抄交买借看做写考错改问练读带默刷取](?:[了完]|[^。]*$)|上课)`,
    '[交写做补]作业|作业[：:]|抽查|(?:^|，)别[漏忘写搞弄把]|\\d{1,2}[:：]\\d{2}(?!\\d)[^。]*$',
  ].join('|'),
);
/** "（别搞混！）", "← 条件！" */
const EXCLAIMED = /（[^（）]*[！!]+）|\s*←.*$/g;
/** "交物理表", "买 2B 铅笔": a note that begins so says what to do. */
const TO_DO = /^(?:交|买|借|带|问|找|抄|背|默写|订正|打印|刷)$/;
const LONGEST_TO_DO = 16;

const isToDo = (line: string) =>
  line.length <= LONGEST_TO_DO && !/[：:，。]/.test(line) && TO_DO.test(wordsOf(line)[0]?.word ?? '');
/** "甲向乙发出要约", "某县发展旅游" */
function isAboutSomebody(line: string) {
  // "某一年" is any.
  const named = line.replace(/某[一二两几种些个类项]/g, '');
  return (
    /[甲乙丙丁某]/.test(named) && wordsOf(named).some(({ word }) => /^(?:[甲乙丙丁]|.?某|某.)$/.test(word))
  );
}

/** What a text teaches, without what only stands beside it: examples, questions, and what learners write to themselves. */
export const withoutAsides = (text: string) =>
  text
    .split(/\n(?=\s*\n)/)
    .map((paragraph) => {
      const left = without(paragraph.split('\n'));
      // Of an exercise only its heading may be left.
      const isEmpty = left.length < paragraph.trim().split('\n').length && HEADS.test(left.join('').trim());
      return isEmpty ? '' : left.join('\n');
    })
    .join('\n');
const HEADS = /^[^，。：；\n]{1,12}$|^【.*】$/;

const without = (lines: string[]) =>
  lines.flatMap((line, place) => {
    const said = line.trim().replace(ITEM, '').replace(EXCLAIMED, '');
    const isLead = !ITEM.test(line.trim()) && ITEM.test(lines[place + 1]?.trim() ?? '');
    if (EXAMPLE.test(said) || isToDo(said) || isAboutSomebody(said)) return [];
    if (/[？?]$/.test(said)) return isLead ? line : [];
    const left =
      REMARK.test(said) || said.includes('！')
        ? sentencesOf(said).filter((one) => !REMARK.test(one) && !/[？?]$/.test(one))
        : [said];
    const mark = line.slice(0, line.length - line.trimStart().length) + (ITEM.exec(line.trim())?.[0] ?? '');
    return left.length ? mark + left.join('') : [];
  });
