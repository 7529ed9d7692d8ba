import { typedWordsOf } from '../../making/study/words';
import type { Told } from '../learnt/read';
import type { Entry } from '../records';

const CLAUSE = /[\s，,。；;！!？?（）()]+/;
/** Something that was read. */
const READ = '＃';
/** These stand beside a name and tell nothing more: "日历里的", "刚才那个", "瑜伽的提醒". */
const TELLS_NOTHING =
  /^(?:日历|里面?|[上下中]|刚才|刚刚|现在|一下|[一两俩]?[个条]|[那一]?[个条项节次]|一|全部|提醒|闹[钟铃]|课|安排|[学复]习|(?:[学复]习)?计划|任务|日程|时间|事情?)$/;
const TELLS_WHICH = /^(?:除了?|只[有要留]?|保?留|别的|其[他它余]|另外?|不是)$/;

/**
 * What a message says of which things are meant, or when they are, and nobody has read: "过年那几天的", "英语的听力". A clause
 * that names neither only tells why.
 */
export function unreadIn({ said, parts, wish }: Told, entries: Entry[]): string[] {
  const titles = entries.map(({ title, subject }) => `${title} ${subject}`).join(' ');
  const rest = parts.reduceRight(
    (text, { index, end, time }) => text.slice(0, index) + READ + text.slice(time?.end ?? end),
    said,
  );
  // "取消周三的，周五再去" tells of Friday what nobody has read.
  const others = parts.filter(({ is, time }) => time && is !== 'never').map(({ text }) => text);
  const isTold = wish === 'declines' && parts.some(({ is, time }) => time && is === 'never');
  const clauses = rest.split(CLAUSE).filter(Boolean);
  const tellsOf = (clause: string) => clauses.length < 2 || clause.includes(READ) || clause.includes('的');
  const unread = clauses.filter(tellsOf).flatMap((clause) => {
    const words = typedWordsOf(clause);
    return words.flatMap(({ word, tag }, place) => {
      // "以后都不练了"
      const isFromNow = word === '以后' && !words[place - 1]?.word.includes(READ);
      const isThing = tag.startsWith('n') && words[place - 1]?.word === '的';
      const tells = /^[ftm]/.test(tag) || isThing || (wish === 'declines' && TELLS_WHICH.test(word));
      return tells && !isFromNow && word !== READ && !TELLS_NOTHING.test(word) && !titles.includes(word)
        ? word
        : [];
    });
  });
  return isTold ? [...unread, ...others] : unread;
}
