import { SUBJECTS } from '../discover/categories';
import type { User } from '../store';
import { textsOn } from '../study/subjects';
import { timesIn } from './calendar/times';
import type { After } from './learnt/looks';
import { read } from './learnt/read';
import type { Services } from './services';
import { ownWords, type Turn } from './turn';
import { wishOf } from './wishes';

/** What a learner calls it, and the words of which each has to stand in whatever is about it. */
export type Subject = { name: string; words: string[] };

const LONGEST_NAME = 12;
const LONGEST = 300;
const MOST_TITLES = 200;
/** "初级会计计划", "初级会计考试", "《初级会计》" */
const ALSO_CALLED = /(?<=..)的?(?:(?:学习|复习|备考)?计划|考试)$|[《》“”]/g;

/** Finds what a message is about among what the learner has and what is public. */
export function openSubjects(context: Services) {
  const { store, catalogue } = context;
  function titlesOf({ id: user_id }: User) {
    const courses = store.courses.where({ user_id });
    const folders = store.folders.where({ user_id, deleted_at: null });
    const newest = { newest: true, limit: MOST_TITLES } as const;
    const contents = store.contents.where({ user_id, node_id: null, deleted_at: null }, newest);
    return [...courses, ...folders, ...contents].map(({ title }) => title);
  }
  /**
   * The latest message that names something tells, else what was said before stands: what the learner wanted first, and
   * then what they only asked of it.
   */
  function of(turn: Pick<Turn, 'user' | 'message' | 'before'>, after: After = ''): Subject | undefined {
    const { user, message, before } = turn;
    const titles = titlesOf(user);
    const about = catalogue.find('', '').map((thing) => thing.about);
    const names = [...titles, ...about, ...SUBJECTS].join('\n').toLowerCase();
    const isAsked = (message: string, place: number) =>
      wishOf({ message, before: before.slice(0, place) }) === 'question';
    const wanted = before.filter((said, place) => !isAsked(said, place)).reverse();
    for (const said of [message, ...wanted]) {
      const own = ownWords(said).slice(0, LONGEST).trim();
      const whole = own.toLowerCase();
      if (whole.length > 1 && !timesIn(whole).length && names.includes(whole))
        return { name: whole, words: [whole] };
      const { wish, parts } = read(own, after);
      const thing = wish === 'remind' ? undefined : parts.find(({ is }) => is === 'thing');
      const name = thing?.text.replace(ALSO_CALLED, '');
      if (name) return { name, words: wordsIn(name.toLowerCase(), names) };
    }
  }
  return {
    of,
    /** The titles of what they have on something. */
    textsOn: async (user: User, topic: string, words?: string[]) =>
      (await textsOn(context, user, topic, words)).map(({ title }) => title),
  };
}

/** So much of a title is hardly said by chance, but for what all plans are called. */
const SHORTEST_NAME = 3;
const OF_PLANS = /计划|复习|学习|安排|提醒|时间|[天周月]$/;
/** All that a text says of some names, the longest first. */
export function namesIn(said: string, names: string, shortest = SHORTEST_NAME) {
  const found: string[] = [];
  let left = said;
  for (let length = LONGEST_NAME; length >= shortest; length--)
    for (let at = 0; at + length <= left.length; at++) {
      const name = left.slice(at, at + length);
      if (!/^\p{L}+$/u.test(name) || OF_PLANS.test(name) || !names.includes(name)) continue;
      found.push(name);
      left = left.replaceAll(name, ' '.repeat(length));
    }
  return found;
}
export const knownIn = (said: string, names: string, shortest?: number) => namesIn(said, names, shortest)[0];

/** What may be a name in it: "考研英语" holds two that are known; what isn't known stays whole. */
function wordsIn(name: string, names: string) {
  const known = namesIn(name, names, 2);
  const rest = known.reduce((left, one) => left.replace(one, ' '), name).split(' ');
  return [...known, ...rest.filter((one) => one.length > 1)];
}
