import { sum } from '@/lib/sum';
import { typedWordsOf } from '../../making/study/words';

/** A title with one part put right: what is most like that, as 高铁票 is like 机票 and 班会 like 组会, or else its last word. */
export function corrected(title: string, wrong: string, right: string) {
  if (!right || title.includes(right)) return title;
  const isDone = (text: string) => typedWordsOf(text)[0]?.tag === 'v';
  const words = typedWordsOf(title).map(({ word, tag }, place, all) => {
    const from = sum(all.slice(0, place).map(({ word }) => word.length));
    return { kind: tag[0] ?? '', from, to: from + word.length };
  });
  // "背政治", of which "看电影" takes the place
  if (isDone(right) || right.length > title.length) return right;
  if (wrong && title.includes(wrong)) return title.replace(wrong, right);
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
