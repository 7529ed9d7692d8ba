import { ITEM, sentencesOf } from './sentences';
import { wordsOf } from './words';

/** A worked example, a question or its answer, which is about nothing but itself. */
const EXAMPLE = new RegExp(
  [
    '^例题|^[【(（*]*(?:例|案例|(?:课[前后堂]|随堂)?(?:练习|活动)|想想[做议].|(.)一\\1|解|解析|分析|答|问|思路)\\s*[\\d一二三四五]*\\s*[】)）：:.、．*\\s]',
    '^(?:简述|论述|试述|试分析|谈谈)[^，。]{4,}。?$',
    '张三|李四|王五|[小老][王李张林陈刘赵吴]|小[明红刚华杨美丽芳雅]',
  ].join('|'),
);

const DAY =
  '今[天晚早]|[明昨后]天|明早|[早中晚]上|中午|周[一二三四五六末日]|下周|[上下]次|[上下]节课|课[前后]|晚自习|回家';
const DOES = '[听补背抄交买借看做写考错改问练读带默刷取拍传]';
/** What learners write to themselves between what they learn. */
const REMARK = new RegExp(
  [
    // What is said of exams
    '听写|大题(?!材)|老师(?:说|讲|强调|让|要求|提醒|画)|[必常爱]考|考过|抽查|(?:材料|选择|主观|简答)题|第\\s?[\\d一二三四五六七八九十]+\\s?题',
    // What goes wrong
    '没(?:[听看弄搞]懂|记$)|[困累饿]死|好[美难烦困累]$|不会做|[又总老][错忘]|老是|错了|卷子|课代表|^我(?![国们])|[背记写]串|忘[了抄带]|走神|录音|背不下|[查看问找搜]一下|画个|复印|[背复]\\S{1,2}进度|和\\S{1,3}一组|打卡|^想[去看买吃]|写\\d+字|^(?:考试|小测|月考)[时：]|别忘|(?:^|，)别[漏写搞弄把]|来着',
    // What is still to be done, and when
    '^\\[[ xX√]?\\]|^PS|^下课|^这[章节课]|回头[整看补]|^下(?:节课|次课?)|^my notes|^don.t forget|^remember to|^ask (?:m[rs]|the )|worksheet|^homework|听不清|作业[：:]|[交写做补]作业|一起背|待[补查]|随手记|回去[查看问]|记得(?:[带交问写背买复看做]|要)',
    `(?:${DAY})[^。：]{0,12}(?:${DOES}(?:[了完]|[^。]*$)|上课)`,
    '\\d{1,2}[:：]\\d{2}(?!\\d)[^。]*$',
    // What stands without the line before
    '反过来$',
  ].join('|'),
  'i',
);
/** What a line without a stop says of the life at school has nothing to do with its subject. */
const OF_SCHOOL =
  /老师|同[桌学]|课代表|班主任|[室舍]友|食堂|饭卡|快递|宿舍|图书馆|教室|作业|(?<!问)卷|周报|错题|网课|录像|闹钟|[早晚]读|课本|课件|PPT|小测|月考|期[中末]|每天|自己[看做]|没[^，：]{1,2}[完全]|助教|答疑|还没/;
/** "（别搞混！）", "（老师说必考）", "← 条件！" */
const BESIDE = /（[^（）]*(?:[！!]|老师|[必常爱]考)[^（）]*）|\s*←.*$/g;
/** What a line ends with, after what it says: "…。下周抽背！！" */
const SHOUTED = /[^。]*[！!][^。”]*$/;
/** "还老王十块钱", "买 2B 铅笔": a note that begins so says what to do. */
const TO_DO = /^(?:还|交|买|借|带|问|找|抄|背|默写|订正|打印|刷)$/;
const LONGEST_TO_DO = 16;
const LIST_TO_DO = /^\W*(?:to-?do|待办|备忘|提醒|购物)/i;

const isToDo = (line: string) =>
  line.length <= LONGEST_TO_DO && !/[：:，。]/.test(line) && TO_DO.test(wordsOf(line)[0]?.word ?? '');
/** "甲向乙发出要约", "某县发展旅游" */
function isAboutSomebody(line: string) {
  // "某一年" is any.
  const named = line.replace(/某[一二两几种些个类项]/g, '');
  return (
    // "persuade sb 说服某人"
    !/^[a-z]/i.test(line) &&
    /[甲乙丙丁某]/.test(named) &&
    wordsOf(named).some(({ word }) => /^(?:[甲乙丙丁]|.?某|某.)$/.test(word))
  );
}

/** What a text teaches, without what only stands beside it: examples, questions, and what learners write to themselves. */
export const withoutAsides = (text: string) =>
  text
    .split(/\n(?=\s*\n)/)
    .map((paragraph) => {
      const lines = paragraph.trim().split('\n');
      const left = LIST_TO_DO.test(paragraph.trim()) ? [] : taught(withoutToDos(paragraph.split('\n')));
      // Of an exercise only its heading may be left.
      return left.length < lines.length && HEADING.test(left.join('').trim()) ? '' : left.join('\n');
    })
    .filter(Boolean)
    .join('\n\n');
const HEADING = /^[^，。：；]{1,12}$|^【.*】$/;

/** "- 待办" with all that stands deeper below it. */
function withoutToDos(lines: string[]) {
  let depth = Number.POSITIVE_INFINITY;
  return lines.filter((line) => {
    if (depthOf(line) > depth) return false;
    depth = LIST_TO_DO.test(line.trim().replace(ITEM, '')) ? depthOf(line) : Number.POSITIVE_INFINITY;
    return depth === Number.POSITIVE_INFINITY;
  });
}

const depthOf = (line = '') => line.length - line.trimStart().length;

function taught(lines: string[]) {
  const left: string[] = [];
  for (let place = lines.length - 1; place >= 0; place--) {
    const line = taughtBy(lines[place] ?? '', lines[place + 1]);
    // An item above others goes with them.
    const isAbove = depthOf(lines[place + 1]) > depthOf(line);
    if (line && (!isAbove || depthOf(left.at(-1)) > depthOf(line))) left.push(line);
  }
  return left.reverse();
}

/** An example goes on to the end of its paragraph. */
function beforeExample(paragraph: string) {
  const sentences = sentencesOf(paragraph);
  const example = sentences.findIndex((one) => EXAMPLE.test(one) || isAboutSomebody(one));
  return example < 0 ? paragraph : sentences.slice(0, example).join('');
}

function taughtBy(line: string, next = '') {
  const said = beforeExample(
    line
      .trim()
      .replace(ITEM, '')
      .replace(/^[*※★☆]+(?!\*)(?=\p{Script=Han}[^*]*$)/u, '')
      .replace(BESIDE, '')
      .replace(SHOUTED, ''),
  );
  const leads = !ITEM.test(line.trim()) && ITEM.test(next.trim());
  const isOfSchool = !/[：:。]/.test(said) && OF_SCHOOL.test(said);
  if (!said || /_{2,}|＿/.test(said) || isOfSchool || isToDo(said)) return '';
  if (/[？?]$/.test(said)) return leads ? line : '';
  const left =
    REMARK.test(said) || /[？?][^。]+$/.test(said)
      ? sentencesOf(said).filter((one) => !REMARK.test(one) && !/[？?]$/.test(one))
      : [said];
  const mark = line.slice(0, line.length - line.trimStart().length) + (ITEM.exec(line.trim())?.[0] ?? '');
  return left.length ? mark + left.join('') : '';
}
