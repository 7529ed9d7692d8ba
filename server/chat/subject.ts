import { readFileSync } from 'node:fs';
import { namesOf } from '@/lib/discover/exam-names';
import { sum } from '@/lib/sum';
import { SUBJECTS } from '../discover/categories';
import { knownTo } from '../generation/known';
import type { Known } from '../making/answers/known';
import { termsIn } from '../making/answers/question';
import type { User } from '../store';
import { isAbout } from './about';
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
export const isPaper = ({ title }: Pick<Known, 'title'>) => /真题|试[卷题]|模拟|题库|习题/.test(title);
/** Papers come after what they ask about. */
const inOrder = (known: Known[]) => known.sort((one, other) => Number(isPaper(one)) - Number(isPaper(other)));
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
  /**
   * Their own texts on something: those called so, or else that say so, or whose words are those of that subject. What they
   * brought along is meant first.
   */
  async function knownOn(user: User, topic: string, words = topic.toLowerCase().split(' ')) {
    const isIn = (name: string) => namesOf(topic).some((called) => called.includes(name));
    const subject = SUBJECT_WORDS.find(({ names }) => names.some(isIn));
    const all = await knownTo(context, user, [topic, ...(subject?.words ?? [])].join(' '));
    const known = all.filter(({ text }) => text);
    const isNamed = ({ title, within }: Known) => isAbout({ words }, `${title} ${within}`);
    const own = known.filter(({ isOwn }) => isOwn);
    const ofSubject = subject ? own.filter((one) => isOf(subject, one)) : [];
    const named = own.filter(isNamed);
    // Whatever tells of "二建" belongs to it, and nothing does that only names it.
    const found = isSubject(topic)
      ? [[...new Set([...named, ...ofSubject])], known.filter(isNamed)]
      : [named, remembered(topic, own), ofSubject, known.filter(isNamed), remembered(topic, known)];
    return inOrder(found.find(({ length }) => length) ?? []);
  }
  return {
    of,
    knownOn,
    textsOn: async (...about: Parameters<typeof knownOn>) =>
      (await knownOn(...about)).map(({ title }) => title),
    /** All that they brought along. */
    allOf: async (user: User) =>
      inOrder((await knownTo(context, user, '')).filter(({ isOwn, text }) => isOwn && text)),
  };
}
/** The subject whose texts speak of something: 地理 of "锋面". */
export const subjectOf = (topic: string) =>
  SUBJECT_WORDS.find(({ words }) => words.includes(topic))?.names[0];

/** In a line each what a subject is called, and what its texts speak of; 民法 comes before 法律, which has its names, too. */
const SUBJECT_WORDS = readFileSync('server/chat/subject-words.txt', 'utf8')
  .trimEnd()
  .split('\n')
  .map((line) => {
    const [names = [], words = []] = line.split('：').map((part) => part.split(' '));
    return { names, words };
  });
export const isSubject = (topic: string) =>
  SUBJECT_WORDS.some(({ names }) => namesOf(topic).some((called) => names.includes(called)));
type SubjectWords = (typeof SUBJECT_WORDS)[number];
const isPartOf = (one: SubjectWords, whole: SubjectWords) =>
  one !== whole && one.names.every((name) => whole.names.includes(name));
/** So few words of a subject tell nothing. */
const FEW = 3;
function isOf(subject: SubjectWords, known: Known): boolean {
  const { title, text } = known;
  // "内科护理" may speak of illnesses more than of nursing.
  if (subject.names.some((name) => title.includes(name))) return true;
  if (SUBJECT_WORDS.some((one) => isPartOf(one, subject) && isOf(one, known))) return true;
  const shareOf = ({ words }: SubjectWords) => words.filter((word) => text.includes(word)).length;
  const others = SUBJECT_WORDS.filter((one) => !isPartOf(one, subject) && !isPartOf(subject, one));
  return shareOf(subject) === Math.max(FEW, ...others.map(shareOf));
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

/** Those of their texts that hold most of what they remember of one: "李白杜甫". */
function remembered(topic: string, known: Known[]) {
  const terms = termsIn(topic);
  const shareOf = ({ title, text }: Known) => {
    const all = `${title}\n${text}`.toLowerCase();
    return sum(terms.map(({ word, weight }) => (all.includes(word) ? weight : 0)));
  };
  const most = Math.max(sum(terms.map(({ weight }) => weight)) / 2, ...known.map(shareOf));
  return terms.length ? known.filter((one) => shareOf(one) >= most) : [];
}
