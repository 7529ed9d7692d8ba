import { readdirSync, readFileSync } from 'node:fs';
import { sum } from '@/lib/sum';
import { typedWordsOf } from '../../making/study/words';
import { AFTER, type After } from './looks';
import type { Wish } from './read';

const FOLDER = 'server/chat/learnt/samples';

export type Marked = { wish: Wish; after: After; marked: string };

/** The messages that somebody has marked; each part of a file says first what they want, and after what they are said. */
export const samples = () =>
  readdirSync(FOLDER).flatMap((file) => {
    let wish = '' as Wish;
    let afters: After[] = [];
    return readFileSync(`${FOLDER}/${file}`, 'utf8')
      .split('\n')
      .flatMap((marked): Marked[] => {
        const [, name, after = ''] = /^\[([a-z]+)([a-z ]*)\]$/i.exec(marked) ?? [];
        if (!name) return marked ? afters.map((after) => ({ wish, after, marked })) : [];
        wish = name as Wish;
        afters = after
          ? Array.from(after.replaceAll(' ', ''), (one) => AFTER[one as keyof typeof AFTER])
          : [''];
        return [];
      });
  });

export const unmarked = (marked: string) => marked.replace(/[{}<>()~[\]|]/g, '');

/** How learners say something, for whoever has to tell it from something else. */
export const saidFor = (...wishes: Wish[]) =>
  samples().flatMap(({ wish, marked }) => (wishes.includes(wish) ? unmarked(marked) : []));

const NAMES = /<([^>]+)>|\{([^~}]+)\}/g;
/** What is said of such a thing, and changes nothing: "瑜伽好累", "瑜伽几点来着". */
const ONLY_TELLS: Wish[] = ['tells', 'planned', 'down', 'question', 'other', 'advice'];
/** The names by which a marked message knows what stands there: most that it uses, and now and then a word of what is new. */
export function namesKnownIn({ wish, marked }: Pick<Marked, 'wish' | 'marked'>) {
  const turn = sum(Array.from(marked, (letter) => letter.charCodeAt(0)));
  const wordsIn = (text: string) =>
    typedWordsOf(text).flatMap(({ word, tag }) => (word.length > 1 && /^[nvjl]/.test(tag) ? word : []));
  if (ONLY_TELLS.includes(wish)) return turn % 3 ? wordsIn(marked).slice(0, 1) : [];
  const oneOf = (words: string[]) => words.filter((_, place) => place === turn % words.length);
  return [...marked.matchAll(NAMES)].flatMap(([, now, anew = '']) =>
    now ? (turn % 3 ? now : []) : turn % 4 ? [] : oneOf(wordsIn(anew)),
  );
}
