import { readFileSync } from 'node:fs';
import { namesOf } from '@/lib/discover/exam-names';
import { sum } from '@/lib/sum';
import { knownTo } from '../generation/known';
import type { Helpers } from '../helpers/helpers';
import type { Known } from '../making/answers/known';
import { termsIn } from '../making/answers/question';
import type { Lesson } from '../making/courses/plan';
import { lengthOf } from '../making/study/sentences';
import type { User } from '../store';

type Context = Parameters<typeof knownTo>[0];

/** Whether something is about a subject: each of its words stands there, by whatever name of the same exam. */
export function isAbout({ words }: { words: string[] }, about: string) {
  const told = about.toLowerCase();
  return words.every((word) => namesOf(word).some((name) => told.includes(name)));
}

/** In a line each what a subject is called, and what its texts speak of; 民法 comes before 法律, which has its names, too, and 工程 last. */
const SUBJECT_WORDS = readFileSync('server/study/subject-words.txt', 'utf8')
  .trimEnd()
  .split('\n')
  .map((line) => {
    const [names = [], words = []] = line.split('：').map((part) => part.split(' '));
    return { names, words };
  });
type SubjectWords = (typeof SUBJECT_WORDS)[number];
/** "一级消防工程师" and "中级会计" hold all of their subjects, and "合同法的违约责任" is a part of that. */
export const IS_EXAM =
  /^(?:[初中高]级|注册)|[初中高]级$|[师员证]$|考试?$|资格|^(?:[一二]建|[初中注]会|教资)$/;
/** "法考客观题", "考研初试" and "二建第一轮" are learnt for from all that there is on that exam. */
const STAGE = /的?(?:[主客]观题?|[笔面初复]试|第?[一二三]轮)(?:复习)?$/;
const isCalled = (topic: string) => {
  const called = namesOf(topic.replace(STAGE, ''));
  return ({ names }: SubjectWords) =>
    names.some((name) => called.includes(name) || (IS_EXAM.test(topic) && topic.includes(name)));
};
export const isSubject = (topic: string) => SUBJECT_WORDS.some(isCalled(topic));
/** The subject whose texts speak of something: 地理 of "锋面". */
export const subjectOf = (topic: string) =>
  SUBJECT_WORDS.find(({ words }) => words.includes(topic))?.names[0];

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

const OPTIONS = /^\s*[（(]?[B-D][）)．.、]/gm;
export const isPaper = ({ title, text }: Known) =>
  /真题|试[卷题]|模拟|题库|习题/.test(title) || (text.match(OPTIONS) ?? []).length > FEW;
const LONGEST_HEAD = 40;
/** What a text calls itself, in its first line; a photo's file says nothing: "政治必修3 知识清单". */
function headOf(text: string) {
  const [first = ''] = text.trimStart().split('\n', 1);
  return first.length > LONGEST_HEAD ? '' : first;
}
/** Papers come after what they ask about. */
const inOrder = (known: Known[]) => known.sort((one, other) => Number(isPaper(one)) - Number(isPaper(other)));

/**
 * A learner's own texts on something: those called so, or else that say so, or whose words are those of that subject. What
 * they brought along is meant first.
 */
export async function textsOn(
  context: Context,
  user: User,
  topic: string,
  words = topic.toLowerCase().split(' '),
) {
  const isIn = (name: string) => namesOf(topic).some((called) => called.includes(name));
  const whole = SUBJECT_WORDS.find(isCalled(topic));
  const subject = whole ?? SUBJECT_WORDS.find(({ names }) => names.some(isIn));
  const all = await knownTo(context, user, [topic, ...(subject?.words ?? [])].join(' '));
  const known = all.filter(({ text }) => text);
  const isNamed = ({ title, within, text }: Known) =>
    isAbout({ words }, `${title} ${within} ${headOf(text)}`);
  const own = known.filter(({ isOwn }) => isOwn);
  const ofSubject = subject ? own.filter((one) => isOf(subject, one)) : [];
  const named = own.filter(isNamed);
  // Whatever tells of "二建" belongs to it, and nothing does that only names it.
  const found = whole
    ? [[...new Set([...named, ...ofSubject])], known.filter(isNamed)]
    : [named, remembered(topic, own), ofSubject, known.filter(isNamed), remembered(topic, known)];
  return inOrder(found.find(({ length }) => length) ?? []);
}

/** Without what everybody has from the start: nobody learns for an exam from that. */
export const broughtOn = async (...about: Parameters<typeof textsOn>) =>
  (await textsOn(...about)).filter(({ isOwn }) => isOwn);

/** All that they brought along. */
export const allTexts = async (context: Context, user: User) =>
  inOrder((await knownTo(context, user, '')).filter(({ isOwn, text }) => isOwn && text));

/** Those of some subjects of which most is told, if that is enough to tell. */
function mostTold(text: string, subjects: SubjectWords[]) {
  const shares = subjects.map(({ words }) => words.filter((word) => text.includes(word)).length);
  const most = Math.max(FEW, ...shares);
  const [first, ...others] = subjects.filter((_, place) => shares[place] === most);
  return others.length ? undefined : first;
}
/** "化学 反应方程式", "二、民法", but not "管理费用", and no "经济" within notes on 政治 */
const isHeadedBy = (heading: string) => {
  const words = heading.split(/(?:笔记|部分)?(?:\P{L}|$)+/u);
  return ({ names: [name = ''] }: SubjectWords) => words.includes(name);
};
/**
 * Of notes on several subjects, those sections that stand below the heading of one, or else tell of it. What comes before
 * any heading is of whatever the title names first.
 */
function sectionsOn<Of extends { title: string; text: string }>(topic: string, title: string, all: Of[]) {
  const subject = SUBJECT_WORDS.find(({ names }) => names.includes(topic));
  // An exam is learnt for from all of them.
  if (!subject || namesOf(topic).length > 1) return all;
  const placeOf = ({ names: [name = ''] }: SubjectWords) => title.indexOf(name);
  const inTitle = SUBJECT_WORDS.filter((one) => placeOf(one) >= 0).sort(
    (one, other) => placeOf(one) - placeOf(other),
  );
  const headed = all.map((one) => SUBJECT_WORDS.find(isHeadedBy(one.title)));
  const areHeaded = headed.some(Boolean);
  let [last] = inTitle;
  const subjects = all.map(({ text }, place) => {
    last = (areHeaded ? headed[place] : mostTold(text, inTitle)) ?? last;
    return last;
  });
  const own = all.filter((_, place) => {
    const one = subjects[place];
    return one && (one === subject || isPartOf(one, subject) || isPartOf(subject, one));
  });
  const others = all.filter((_, place) => !subjects[place]);
  return [own, others, all].find(({ length }) => length) ?? all;
}

/** A section of a text or a whole paper; how many minutes it takes, where that is known. */
export type Section = Lesson & { minutes?: number; isPaper?: boolean };
const LEARNT_IN_A_MINUTE = 60;
const LONGEST_OPENING = 3 * LEARNT_IN_A_MINUTE;
const lettersOf = (text: string) => text.replace(/\P{L}/gu, '');

/** What there is to learn of some texts on a topic: by their headings, the first that was brought first, and papers whole. */
export async function sectionsOf(
  helpers: Helpers,
  user: User,
  texts: Known[],
  topic = '',
): Promise<Section[]> {
  const each = texts.toReversed().map(async (one) => {
    const { title, text } = one;
    const isWhole = isPaper(one);
    const sectionOf = (title: string, size: number) => ({
      id: null,
      course_id: null,
      title,
      minutes: size / LEARNT_IN_A_MINUTE,
      isPaper: isWhole,
    });
    const all = isWhole ? [] : await helpers.ask(user.id, 'sectionsIn', text);
    // The few lines before the first heading, or below the title, are no lesson.
    const isOpening = (heading: string) => !heading || lettersOf(heading).startsWith(lettersOf(title));
    const found = sectionsOn(topic, title, all).filter(
      (one) => one.size > (one === all[0] && isOpening(one.title) ? LONGEST_OPENING : 0),
    );
    return all.length > 1 && found.length
      ? found.map((one) => sectionOf([title, one.title].filter(Boolean).join('：'), one.size))
      : [sectionOf(title, lengthOf(text))];
  });
  const sections = (await Promise.all(each)).flat();
  return [...sections.filter((one) => !one.isPaper), ...sections.filter((one) => one.isPaper)];
}
