import { sum } from '@/lib/sum';
import { namesThing } from './borders';
import { endsInAspect, isName } from './definitions';
import type { Stretch } from './learnt/stretches';
import { type Word, wordsOf } from './words';

/** "乳酸菌", and neither "很多人" nor "最后一个" */
const isOther = (words: Word[], name: string) =>
  /^[\p{L}\p{N}、]+$/u.test(name) &&
  !words.some(({ word, tag }) => /^[ad]/.test(tag) || /^最/.test(word)) &&
  namesThing(name) &&
  isName(name) &&
  !endsInAspect(name);

/** "产生酒精，乳酸菌产生乳酸": where the same word comes again behind another name, it tells of that. */
export function apart(told: Stretch): Stretch[] {
  const words = told.role === 'F' ? wordsOf(told.text) : [];
  const [first, second] = words;
  const again = words.findIndex(({ word }, place) => place > 0 && word === first?.word);
  const sign = words.findLastIndex(({ word }, place) => place < again && /^[，；]$/.test(word));
  const lengthOf = (count: number) => sum(words.slice(0, count).map(({ word }) => word.length));
  const [from, to] = [lengthOf(sign + 1), lengthOf(again)];
  const name = told.text.slice(from, to);
  const areAlike =
    sign > 0 &&
    /^[vn]/.test(first?.tag ?? '') &&
    first?.word !== '有' &&
    second?.word !== '的' &&
    /^\p{L}/u.test(words[again + 1]?.word ?? '');
  if (!areAlike || !isOther(words.slice(sign + 1, again), name)) return [told];
  return [
    { ...told, text: told.text.slice(0, from - 1), to: told.from + from - 1 },
    { role: 'N', text: name, from: told.from + from, to: told.from + to },
    ...apart({ ...told, text: told.text.slice(to), from: told.from + to }),
  ];
}
