import { sum } from '@/lib/sum';
import { FOR_NEWS } from '../../making/courses/plan';
import type { Section } from '../../study/subjects';
import type { PublicThing } from '../public-cards';
import type { Entry } from '../records';
import { SHORTEST_LESSON } from './sessions';
import { USUAL_MINUTES } from './times';

export const ALL = '全部资料';
/** How one goes over what one has learnt. */
const STEPS = [
  '通读要点',
  '整理笔记',
  '合上书复述',
  '做一组练习',
  '讲给自己听',
  '默写要点',
  '把忘掉的再读一遍',
];

/** What there is to learn of a subject, and what it could be learnt from where there is nothing. */
export type ToLearn = {
  title: string;
  lessons: Section[];
  offered: PublicThing[];
  /** Its name says what to do: "背单词" needs no steps, and no text. */
  isSaid?: boolean;
};

/** Which of the sections are learnt in each session: one where there is time for that, else as many as it takes to learn all. */
function spread(lessons: Section[], sessions: Entry[]) {
  const lengths = sessions.map(({ minutes = USUAL_MINUTES }) => minutes);
  const least = lessons.map(({ minutes = 0 }) => Math.max(minutes, SHORTEST_LESSON));
  const wanted = least.map((minutes) => Math.max(minutes, lengths[0] ?? 0));
  const there = sum(lengths);
  const forNews = Math.min(sum(wanted), there, Math.max(sum(least), FOR_NEWS * there));
  const pace = forNews / sum(wanted);
  /** Each is learnt where the middle of its time is. */
  const middles = wanted.map((minutes, place) => pace * (sum(wanted.slice(0, place)) + minutes / 2));
  return lengths.map((minutes, place) => {
    const from = sum(lengths.slice(0, place));
    const isIn = (middle = 0) => middle >= from && middle < from + minutes;
    const begun = lessons[middles.findLastIndex((middle) => middle < from)];
    return {
      news: lessons.filter((_, place) => isIn(middles[place])),
      /** What is too long for one. */
      goesOn: from + minutes / 2 < forNews ? begun : undefined,
    };
  });
}

/** "学习「体温」「脉搏」", "学习「体温」到「给药」", "做「模拟卷」" */
function newsInWords(news: Section[]) {
  const named = (verb: string, some: Section[]) => {
    const names = some.map(({ title }) => `「${title}」`);
    return names.length ? verb + (names.length > 2 ? `${names[0]}到${names.at(-1)}` : names.join('')) : [];
  };
  const isPaper = (one: Section) => !!one.isPaper;
  return [
    named(
      '学习',
      news.filter((one) => !isPaper(one)),
    ),
    named('做', news.filter(isPaper)),
  ]
    .flat()
    .join('，');
}

/**
 * How all is gone over once it was learnt: first the mistakes of each paper, then the notes in turns, each time in another way,
 * and at the end each paper once more.
 */
function reviewsOf({ title, lessons }: ToLearn, count: number) {
  const papers = lessons.filter(({ isPaper }) => isPaper);
  const notes = lessons.filter(({ isPaper }) => !isPaper);
  const again = count < 3 * papers.length ? [] : papers;
  return Array.from({ length: count }, (_, place) => {
    const marked = papers[place];
    if (marked) return { of: marked, task: `复习「${marked.title}」：订正错题` };
    const repeated = again[place - count + again.length];
    if (repeated) return { of: repeated, task: `再做一遍「${repeated.title}」` };
    const turn = place - papers.length;
    const of = notes[turn % notes.length] ?? { title, id: null, course_id: null };
    // Nobody reads again what they have just learnt.
    const step = notes.length ? 1 + (turn % notes.length) + Math.floor(turn / notes.length) : turn;
    return { of, task: `复习「${of.title}」：${STEPS[step % STEPS.length]}` };
  });
}

/** Without what was learnt before the first that stands in the calendar. */
export function stillAhead(learnt: ToLearn, [first]: Entry[]): ToLearn {
  const next = learnt.lessons.findIndex(({ title }) => first?.title.includes(`「${title}」`));
  return { ...learnt, lessons: learnt.lessons.slice(Math.max(0, next)) };
}

/** A paper on several subjects is done for the first of them. */
export const onceEach = (all: ToLearn[]) =>
  all.map((one, place): ToLearn => {
    const before = all.slice(0, place).flatMap(({ lessons }) => lessons);
    const isDone = ({ title, isPaper }: Section) => isPaper && before.some((other) => other.title === title);
    const lessons = one.lessons.filter((lesson) => !isDone(lesson));
    return lessons.length ? { ...one, lessons } : one;
  });

/** What is done in each session: first what is new, and then all of it once more. */
export function tasksFor(learnt: ToLearn, sessions: Entry[]) {
  const { title, lessons, isSaid } = learnt;
  const all = spread(lessons, sessions);
  const isReview = ({ news, goesOn }: (typeof all)[number]) => !news.length && !goesOn;
  const reviews = reviewsOf(learnt, all.filter(isReview).length);
  return all.map((one) => {
    const { news, goesOn } = one;
    const last = news.at(-1) ?? goesOn;
    const { of, task } = last
      ? { of: last, task: news.length ? newsInWords(news) : `继续${newsInWords([last])}` }
      : (reviews.shift() ?? { of: undefined, task: title });
    const { id: node_id = null, course_id = null } = of ?? {};
    const isClear = !!course_id || title === ALL || task.includes(title);
    return { title: isSaid ? title : isClear ? task : `${title}：${task}`, node_id, course_id };
  });
}
