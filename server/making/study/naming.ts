import { isPerson } from './people';
import { isDoing, isEnglish, isKnown, rarityOf, wordsOf } from './words';

/** Whether words name a thing: they hold no statement, and no time, number or mere aspect of something else. */
export function isName(words: string) {
  if (
    !words ||
    /^[这那它他她其该此本每各某满]|^第.{1,2}(?:[个种条点步]|次(?!世界|工业|鸦片|国共))|[时后前中总都也还就只才均]$|[不相]同$|^(.)\1$|[、/]/.test(
      words,
    ) ||
    NO_THING.test(words)
  )
    return false;
  if (isEnglish(words)) return true;
  const cut = wordsOf(words);
  const last = cut.at(-1);
  return (
    !isDoing(cut) &&
    !(cut.length === 1 && isPerson({ text: words, tag: last?.tag ?? '' })) &&
    !/^[cprud]/.test(cut[0]?.tag ?? '') &&
    // "三个条件", but not "二次函数"
    !(cut[0]?.tag === 'm' && cut[1]?.tag === 'q') &&
    !/^[cprudmqfy]/.test(last?.tag ?? '') &&
    !cut.some(
      ({ word, tag }) =>
        /^[cr]/.test(tag) || /^(?:有|是|即|在|把|被|由|使|分|为|不|没|还|也|都|说|看|得)$/.test(word),
    )
  );
}
/** How rare a part of a name is that only those say who learn the subject: "同源染色体". */
const RARE = 9;
const LEAST_OF_ART = 3;
const OF_LEARNING = /复习|预习|自习|答题|做题|刷题|课堂|笔记|考试|背诵|默写|安排|计划/;
export function isOfArt(name: string) {
  const cut = wordsOf(name);
  const isRare =
    cut.some(({ word }) => rarityOf(word) >= RARE) ||
    cut.every(({ word }) => word.length < 3 && !isKnown(word));
  return (
    name.length >= LEAST_OF_ART && isRare && !cut.some(({ tag }) => tag === 't') && !OF_LEARNING.test(name)
  );
}

/** What is said so belongs to a subject that stands elsewhere: "口号先是…", "影响：…" */
export const isAspect = (word: string) => NO_THING.test(word);
const NO_THING =
  /^[两二三四五六七八九十]大?(?:要素|方面|特[点征]|原则|阶段|步骤|层次)|^(?:成因|口号|作者|时间|地点|人物|代表|背景|目的|性质|公式|例[子如]|单位|[重难考]点|方法|出处|体裁|译文|主题|中[央心]|地方|内容|概念|定义|含义|特[点征]|[原起]因|影响|意义|作用|功能|条件|结[果论]|表现|评价|标志|分[类布]|步骤|要点|技巧|总结|前者|后者|局限|不足|[优缺]点|启示|教训|第.)$|(?:标志|人物|口号|口诀|技巧|时间|提示|小结)$/;
