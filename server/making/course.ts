import { grouped } from '@/lib/grouped';
import { refuse } from '../refusal';
import { LONG, lastPagesOf, lessonSections } from './lesson-sections';
import { inGroups, inTurns, type Sized } from './neighbours';
import { OTHERS } from './study/headlines';
import type { Section } from './study/section';
import { allIn, type Branch, treeOf } from './study/sections';
import { lengthOf } from './study/sentences';
import { withTables } from './study/tables';

export type LessonDraft = { title: string; text: string; pages: { start: number; end: number } };
export type ChapterDraft = { title: string; lessons: LessonDraft[] };
type Limits = { maxChapters: number; maxLessons: number };

/** With how long it is together with all that stands below its heading. */
type Named = Sized & { title: string; whole: number };
/** What becomes a lesson. */
type Stretch = Named & { parts: Branch[] };
type Chapter = Named & { stretches: Stretch[] };

const PAGES_A_CHAPTER = 8;
/** Nobody opens a lesson for less: it is three lines on a phone. */
const SHORT = 80;
/** What is no chapter of its own, as a title page. */
const SCRAP = 40;
/** One in so many. */
const CHAPTERS_AMONG = 4;
/** A heading over more than this part of a document names the whole. */
const WHOLE = 0.8;
const LONGEST_TITLE = 30;
const OPENING = '导读';
/** "5.8.5 " */
const PLACE = /^[\dA-Z]{1,3}(?:\.\d+)+/;

/** A course on all that a document says: a chapter for each of its own, with a lesson for each section. */
export function makeCourse(pages: string[], { maxChapters, maxLessons }: Limits) {
  const sections = lessonSections(pages);
  const tree = treeOf(sections).flatMap(withoutGap);
  const size = tree.reduce((sum, branch) => sum + sizeOf(branch), 0);
  if (!size) refuse(400, '资料里没有可以学习的内容');
  const scrap = size / (maxChapters * maxLessons);
  const hasChapters = tree.some(hasSections) && makeChapters(tree);
  const chapters = hasChapters
    ? chaptersIn(tree, size, maxLessons).map(chapterOf)
    : chaptersInTurn(tree, pages.length, maxLessons);
  const lastPages = lastPagesOf(sections, pages);

  const drafts = withinLimits(chapters, scrap, maxChapters, maxLessons);
  return {
    entries: sections.length,
    source: hasChapters ? 'text_heading' : 'text_fallback',
    chapters: numbered(
      drafts.map(({ title, lessons }): ChapterDraft => {
        const told = lessons.map((lesson) =>
          lessonOf(lesson, titleOf(lesson, Math.max(SHORT, scrap)), title, lastPages),
        );
        return { title, lessons: numbered(told) };
      }),
      ({ lessons }) => {
        const [from, to] = [lessons[0], lessons.at(-1)].map((lesson) => PLACE.exec(lesson?.title ?? '')?.[0]);
        return from && to && from !== to ? `${from}–${to}` : '';
      },
    ),
  };
}

/** In some books the chapters stand below the list of contents. */
function withoutGap(branch: Branch): Branch[] {
  const below = branch.below.flatMap(withoutGap);
  return branch.title || !below.length ? [{ ...branch, below }] : [{ ...branch, below: [] }, ...below];
}

const sizeOf = (branch: Branch) =>
  allIn(branch).reduce((sum, { section }) => sum + lengthOf(section.text), 0);
const hasSections = ({ below }: Branch) => below.some(({ title }) => title);

/** Where hardly any would hold several lessons, they are lessons themselves. */
function makeChapters(branches: Branch[]) {
  const weighty = branches.filter((branch) => sizeOf(branch) >= SHORT);
  return branches.filter(({ below }) => below.length).length * CHAPTERS_AMONG >= Math.max(1, weighty.length);
}

/** A heading over the whole document, or over too much for a chapter, leaves that to those below it. */
function chaptersIn(tree: Branch[], size: number, maxLessons: number): Branch[] {
  const first = tree.find(sizeOf);
  return tree.flatMap((branch) => {
    const part = sizeOf(branch) / size;
    const isBook =
      part > 1 / 2 &&
      branch.below.some((one) => one.below.length && sizeOf(one) > LONG) &&
      makeChapters(branch.below) &&
      ((branch === first && part > WHOLE) || stretchesIn(branch).length > maxLessons);
    return isBook ? chaptersIn([{ ...branch, below: [] }, ...branch.below], size, maxLessons) : branch;
  });
}

function chapterOf(branch: Branch): Chapter {
  const { title, section, below } = branch;
  const size = lengthOf(section.text);
  const opening = { title: OPENING, size, whole: size, level: section.level, parts: [branch] };
  const whole = sizeOf(branch);
  return {
    title: title || OPENING,
    size: whole,
    whole,
    level: section.level,
    stretches: hasSections(branch)
      ? [opening, ...named(below, title).flatMap(stretchesIn)]
      : stretchesIn(branch),
  };
}

/** What goes on without a heading goes by the one above it. */
const named = (branches: Branch[], title: string) =>
  branches.map((branch) => ({ ...branch, title: branch.title || title }));

function stretchesIn(branch: Branch): Stretch[] {
  const { section, below } = branch;
  const { level } = section;
  const title = branch.title || OPENING;
  const whole = sizeOf(branch);
  if (whole <= LONG || !below.length) return [{ title, size: whole, whole, level, parts: allIn(branch) }];
  const opening = { title, size: lengthOf(section.text), whole, level, parts: [branch] };
  return [opening, ...named(below, title).flatMap(stretchesIn)];
}

/** Without chapters of its own a document is cut into stretches of pages, and a single page after so many sections. */
function chaptersInTurn(tree: Branch[], pageCount: number, maxLessons: number): Chapter[] {
  const chapters = grouped(tree.entries(), ([order, { section }]) =>
    Math.floor(pageCount > 1 ? (section.page - 1) / PAGES_A_CHAPTER : order / maxLessons),
  );
  return [...chapters].map(([place, entries]) => {
    const start = place * PAGES_A_CHAPTER + 1;
    const end = Math.min(start + PAGES_A_CHAPTER - 1, pageCount);
    const title = chapters.size > 1 && pageCount > 1 ? `第 ${start}–${end} 页` : '正文';
    const branches = entries.map(([, branch]) => branch);
    const size = branches.reduce((sum, branch) => sum + sizeOf(branch), 0);
    return { title, size, whole: size, level: 1, stretches: named(branches, title).flatMap(stretchesIn) };
  });
}

/**
 * Chapters with their lessons; one of too many lessons goes on in the next. As long as there are too many, neighbours
 * are joined up to a greater length, chapters sooner than lessons: short ones make room for long ones.
 */
function withinLimits(chapters: Chapter[], least: number, maxChapters: number, maxLessons: number) {
  const [scrap, short] = [Math.max(SCRAP, least), Math.max(SHORT, least)];
  for (let times = 1; ; times *= 1.1) {
    const drafts = inGroups(chapters, scrap, least * times ** 3).flatMap((chapter) => {
      const stretches = chapter.flatMap((one) => one.stretches);
      const lessons = inGroups(stretches, short, least * times);
      const title = titleOf(chapter, scrap);
      return inTurns(lessons, maxLessons).map((part) => ({ title, lessons: part }));
    });
    if (drafts.length <= maxChapters) return drafts;
  }
}

/** A group goes by its parts, or by what stands over them. */
function titleOf(group: Named[], scrap: number) {
  const told = group.filter(({ size, title }) => size && title !== OPENING);
  const named = told.filter(({ title }) => title !== OTHERS);
  const parts = named.length ? named : told;
  const weighty = parts.filter(({ size }) => size >= SCRAP);
  const names = [...new Set((weighty.length ? weighty : parts).map(({ title }) => title))];
  const main = group.find(({ whole }) => whole >= scrap) ?? group[0];
  const isOver = main && main.whole > main.size;
  const all = names.join('、');
  if (!isOver && all.length <= LONGEST_TITLE) return all || OPENING;
  // Chapters are known by where they begin.
  const isOfLessons = group.some((one) => 'stretches' in one);
  return (!isOver && !isOfLessons && together(names)) || main?.title || OPENING;
}

/** As many names as there is room for, if there is for several: "正弦、余弦等". */
function together([first = '', ...others]: string[]) {
  let title = first;
  for (const name of others) {
    const longer = `${title}、${name}`;
    if (longer.length >= LONGEST_TITLE) return title === first ? undefined : `${title}等`;
    title = longer;
  }
  return title;
}

function lessonOf(
  lesson: Stretch[],
  title: string,
  chapter: string,
  lastPages: Map<Section, number>,
): LessonDraft {
  const parts = lesson.flatMap((stretch) => stretch.parts);
  /** The deepest level until here. */
  let deepest = 0;
  const shown = parts.map((part) => {
    const { section } = part;
    const isTold = section.level > deepest && (section.title === title || section.title === chapter);
    if (section.text) deepest = Number.POSITIVE_INFINITY;
    else if (section.title) deepest = Math.max(deepest, section.level);
    return { section, isAlone: !sizeOf(part), isNamed: !section.isOpening && !isTold };
  });
  const top = shown.reduce(
    (least, { section, isAlone, isNamed }) => (isNamed && !isAlone ? Math.min(least, section.level) : least),
    Number.POSITIVE_INFINITY,
  );
  const text = shown.flatMap(({ section, isAlone, isNamed }) => {
    const heading = isAlone
      ? `**${section.title}**`
      : `${section.level > top ? '###' : '##'} ${section.title}`;
    // Lessons are read on a phone, where a table has no room.
    return [section.title && isNamed ? heading : '', withTables(section.text)];
  });
  const [first, last] = [parts[0]?.section, parts.at(-1)?.section];
  const start = first?.page ?? 1;
  const end = Math.max(start, (last && lastPages.get(last)) ?? start);
  return { title, text: text.filter(Boolean).join('\n\n'), pages: { start, end } };
}

/** Those of the same name are told apart by what they hold, or else by numbers. */
const numbered = <Draft extends { title: string }>(drafts: Draft[], held = (_: Draft) => '') =>
  drafts.map((draft) => {
    const alike = drafts.filter(({ title }) => title === draft.title);
    const mark = alike.every(held) ? held(draft) : alike.indexOf(draft) + 1;
    return alike.length > 1 ? { ...draft, title: `${draft.title}（${mark}）` } : draft;
  });
