import { readdirSync, readFileSync } from 'node:fs';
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
