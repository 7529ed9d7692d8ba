import { sum } from '@/lib/sum';
import { typedWordsOf } from '../../making/study/words';

/** Whether two names may be of the same thing: "取快递", "快递". */
export const isAlike = (one: string, other: string) => one.includes(other) || other.includes(one);

/**
 * A title with one part of it put right: what is most like that, as 高铁票 is like 机票 and 班会 like 组会, or else its
 * last word.
 */
export function corrected(title: string, wrong: string, right: string) {
  if (!right || (!wrong && title.includes(right))) return title;
  if (!title || right.includes(title)) return right;
  const isDone = (text: string) => typedWordsOf(text)[0]?.tag === 'v';
  const words = typedWordsOf(title).map(({ word, tag }, place, all) => {
    const from = sum(all.slice(0, place).map(({ word }) => word.length));
    return { kind: tag[0] ?? '', from, to: from + word.length };
  });
  if (title[0] === right[0]) {
    // "给客户打电话" and "给车队", which says nothing to be done
    const goesOn = words.some(({ kind, from }) => from === right.length && /[vl]/.test(kind));
    return goesOn && !isDone(right.slice(1)) ? right + title.slice(right.length) : right;
  }
  if (wrong && title.includes(wrong)) return title.replace(wrong, right);
  if (isDone(title) && isDone(right) && !title.includes(right[0] ?? '')) return right;
  const put = (from = 0, to = title.length) => title.slice(0, from) + right + title.slice(to);
  const likeAt = (from: number) =>
    [...right].filter((letter, place) => title[from + place] === letter).length;
  const [like = 0] = [...title]
    .map((_, from) => from)
    .sort((one, other) => likeAt(other) - likeAt(one) || other - one);
  const end = like + right.length;
  // Names are put right whole; what is taken for a verb may be two words.
  const name = words.find(({ kind, from, to }) => kind !== 'v' && from < like && to >= end);
  if (likeAt(like)) return put(name?.from ?? like, name?.to ?? end);
  return put(words.at(-1)?.from);
}

/** They ask for a reminder, and are none. */
const ASKS =
  /^(?:提醒|[叫喊催说]|记[得住着]?|需?要|想|[去来有是在得该帮给让写加放改排设弄搞别忘到]|安排|打算|准备|开始|通知|告诉|[定订]个?)$/;
/** What is done with something belongs to its name: "喝" before "中药", "做10道" before "电工题". */
export function doneWith(before: string, name: string) {
  if (typedWordsOf(name)[0]?.tag.startsWith('v')) return '';
  const words = typedWordsOf(before);
  const from = words.findLastIndex(({ tag }) => !/^[mq]/.test(tag));
  const verb = words[from];
  return verb?.tag.startsWith('v') && !ASKS.test(verb.word)
    ? words
        .slice(from)
        .map(({ word }) => word)
        .join('')
    : '';
}
