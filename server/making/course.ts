import { grouped } from '@/lib/grouped';
import { inParts } from '@/lib/markdown';
import { refuse } from '../refusal';
import type { Section } from './study/section';
import { allIn, type Branch, sectionsOf, treeOf } from './study/sections';
import { lengthOf } from './study/sentences';

export type LessonDraft = { title: string; text: string; pages: { start: number; end: number } };
export type ChapterDraft = { title: string; lessons: LessonDraft[] };
type Limits = { maxChapters: number; maxLessons: number };

/** How long it is to read, and how long with all that stands below its heading. */
type Sized = { title: string; size: number; whole: number };
/** What becomes a lesson. */
type Stretch = Sized & { parts: Branch[] };
type Chapter = Sized & { stretches: Stretch[] };

const PAGES_A_CHAPTER = 8;
/** Where lessons would be longer than this, the sections within have their own. */
const LONG = 3000;
const OPENING = '导读';
const CONTENTS = /^(?:目\s*[录次]|[图表]\S{0,2}目录|(?:table of )?contents|list of (?:tables|figures))$/i;

/** A course on all that a document says: a chapter for each of its own, with a lesson for each section. */
export function makeCourse(pages: string[], { maxChapters, maxLessons }: Limits) {
  const sections = sectionsOf(pages).flatMap((section) => cut(section, pages));
  const tree = withoutContents(treeOf(sections)).filter(sizeOf);
  if (!tree.length) refuse(400, '资料里没有可以学习的内容');
  const size = tree.reduce((sum, branch) => sum + sizeOf(branch), 0);
  const scrap = size / (maxChapters * maxLessons);
  const hasChapters = tree.some(hasSections);
  const chapters = hasChapters
    ? chaptersIn(tree, size).map(chapterOf)
    : chaptersInTurn(tree, pages.length, maxLessons);
  const lastPages = new Map(
    sections.map((section, place) => [section, lastPage(sections[place + 1], pages)]),
  );

  const drafts = withinLimits(chapters, scrap, maxChapters, maxLessons);
  return {
    entries: sections.length,
    source: hasChapters ? 'text_heading' : 'text_fallback',
    chapters: numbered(
      drafts.map(({ title, lessons }): ChapterDraft => {
        const told = lessons.map((lesson) => lessonOf(lesson, titleOf(lesson, scrap), lastPages));
        return { title, lessons: numbered(told) };
      }),
    ),
  };
}

/** In some books the chapters stand below the list of contents. */
const withoutContents = (tree: Branch[]): Branch[] =>
  tree.flatMap((branch) => {
    const below = withoutContents(branch.below);
    return CONTENTS.test(branch.title) ? below : { ...branch, below };
  });

/** Where a section ends that comes before this one, which may begin at the top of its page. */
function lastPage(next: Section | undefined, pages: string[]) {
  if (!next) return pages.length;
  const [line = ''] = (pages[next.page - 1] ?? '').trimStart().split('\n', 1);
  const isAtTop = (next.title && line.includes(next.title)) || next.text.startsWith(line);
  return isAtTop ? next.page - 1 : next.page;
}

const sizeOf = (branch: Branch) =>
  allIn(branch).reduce((sum, { section }) => sum + lengthOf(section.text), 0);
const hasSections = ({ below }: Branch) => below.some(({ title }) => title);

/** A section that is far too long for one lesson goes on in others without a heading, below it. */
function cut(section: Section, pages: string[]): Section[] {
  const count = Math.round(lengthOf(section.text) / LONG);
  if (count < 2) return [section];
  const pieces: string[] = [];
  for (const part of inParts(section.text, true)) {
    const last = pieces.at(-1);
    if (last && last.length < section.text.length / count) pieces[pieces.length - 1] = `${last}\n${part}`;
    else pieces.push(part);
  }
  let { page } = section;
  let from = 0;
  return pieces.map((text, order) => {
    if (!order) return { ...section, text };
    const [line = ''] = text.trimStart().split('\n', 1);
    for (let place = page; place <= pages.length; place++) {
      const at = pages[place - 1]?.indexOf(line, place === page ? from : 0) ?? -1;
      if (at < 0) continue;
      [page, from] = [place, at];
      break;
    }
    return { ...section, title: '', level: section.level + 1, page, text };
  });
}

/** A heading over most of the document names the whole, unless what stands below it makes no chapters. */
function chaptersIn(tree: Branch[], size: number): Branch[] {
  return tree.flatMap((branch) => {
    const isBook =
      sizeOf(branch) > size / 2 && branch.below.some((one) => one.below.length && sizeOf(one) > LONG);
    return isBook ? chaptersIn([{ ...branch, below: [] }, ...branch.below].filter(sizeOf), size) : branch;
  });
}

function chapterOf(branch: Branch): Chapter {
  const title = hasSections(branch) ? OPENING : branch.title;
  const stretches = [{ ...branch, title, below: [] }, ...named(branch.below, branch.title || title)].flatMap(
    stretchesIn,
  );
  const size = sizeOf(branch);
  return { title: branch.title || OPENING, size, whole: size, stretches };
}

/** What goes on without a heading goes by the one above it. */
const named = (branches: Branch[], title: string) =>
  branches.map((branch) => ({ ...branch, title: branch.title || title }));

function stretchesIn({ title, section, below }: Branch): Stretch[] {
  const parts = allIn({ title, section, below });
  const whole = parts.reduce((sum, part) => sum + lengthOf(part.section.text), 0);
  if (whole <= LONG || !below.length)
    return whole ? [{ title: title || OPENING, size: whole, whole, parts }] : [];
  const size = lengthOf(section.text);
  const opening = size ? [{ title, size, whole, parts: parts.slice(0, 1) }] : [];
  return [...opening, ...named(below, title).flatMap(stretchesIn)];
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
    const size = entries.reduce((sum, [, branch]) => sum + sizeOf(branch), 0);
    return {
      title,
      size,
      whole: size,
      stretches: named(
        entries.map(([, branch]) => branch),
        title,
      ).flatMap(stretchesIn),
    };
  });
}

/**
 * Chapters with their lessons; one of too many lessons goes on in the next. As long as there are too many, neighbours
 * are joined up to a greater length, chapters sooner than lessons: short ones make room for long ones.
 */
function withinLimits(chapters: Chapter[], scrap: number, maxChapters: number, maxLessons: number) {
  for (let times = 1; ; times *= 1.1) {
    const drafts = together(chapters, scrap, scrap * times ** 3).flatMap((chapter) => {
      const stretches = chapter.flatMap((one) => one.stretches);
      const lessons = together(stretches, scrap, scrap * times);
      const count = Math.ceil(lessons.length / maxLessons);
      const parts = grouped(lessons.entries(), ([place]) => Math.floor((place * count) / lessons.length));
      const title = titleOf(chapter, scrap);
      return [...parts.values()].map((part) => ({ title, lessons: part.map(([, lesson]) => lesson) }));
    });
    if (drafts.length <= maxChapters) return drafts;
  }
}

/** Neighbours in groups: a scrap goes with the next, and so does what fits into the room with it. */
function together<Part extends { size: number }>(parts: Part[], scrap: number, room: number) {
  const groups: Part[][] = [];
  let size = 0;
  for (const part of parts) {
    const goesOn = groups.length && (size < scrap || size + part.size <= room);
    if (goesOn) groups.at(-1)?.push(part);
    else groups.push([part]);
    size = part.size + (goesOn ? size : 0);
  }
  return groups;
}

/** A group goes by its first part, unless that is a scrap that nothing else belongs to. */
const titleOf = (group: Sized[], scrap: number) =>
  (group.find(({ whole }) => whole >= scrap) ?? group[0])?.title ?? '';

function lessonOf(lesson: Stretch[], title: string, lastPages: Map<Section, number>): LessonDraft {
  const sections = lesson.flatMap(({ parts }) => parts);
  const top = sections.slice(1).reduce((least, { section }) => Math.min(least, section.level), Infinity);
  const text = sections.flatMap(({ section, title: own }, place) => {
    const isNamed = section.title && (place || own !== title);
    return [isNamed ? `${section.level > top ? '###' : '##'} ${section.title}` : '', section.text];
  });
  const [first, last] = [sections[0]?.section, sections.at(-1)?.section];
  const start = first?.page ?? 1;
  const end = Math.max(start, (last && lastPages.get(last)) ?? start);
  return { title, text: text.filter(Boolean).join('\n\n'), pages: { start, end } };
}

/** Those of the same name are told apart. */
const numbered = <Draft extends { title: string }>(drafts: Draft[]) =>
  drafts.map((draft) => {
    const alike = drafts.filter(({ title }) => title === draft.title);
    return alike.length > 1 ? { ...draft, title: `${draft.title}（${alike.indexOf(draft) + 1}）` } : draft;
  });
