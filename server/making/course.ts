import { refuse } from '../refusal';
import { allIn, type Branch, contentsOf, sectionsOf, treeOf } from './study/sections';

export type LessonDraft = { title: string; text: string; pages: { start: number; end: number } };
export type ChapterDraft = { title: string; lessons: LessonDraft[] };
type Limits = { maxChapters: number; maxLessons: number };

const PAGES_A_CHAPTER = 8;
/** Lessons longer than this are cut into those of the sections within. */
const LONG = 3000;

/** A course on a document: a chapter for each of its own, with a lesson for each section. */
export function makeCourse(pages: string[], { maxChapters, maxLessons }: Limits) {
  const sections = sectionsOf(pages);
  const tree = treeOf(sections);
  const chapters = (
    tree.some(({ below }) => below.length) ? chaptersIn(tree) : chaptersByPages(tree, pages.length)
  ).filter(({ lessons }) => lessons.length);
  if (!chapters.length) refuse(400, '资料里没有可以学习的内容');
  return {
    entries: sections.length,
    source: tree.some(({ below }) => below.length) ? 'text_heading' : 'text_fallback',
    chapters: chapters
      .slice(0, maxChapters)
      .map(({ title, lessons }) => ({ title, lessons: lessons.slice(0, maxLessons) })),
  };
}

/** One heading over everything is the only chapter, unless its sections are chapters by their length. */
function chaptersIn(tree: Branch[]) {
  const [only] = tree;
  const isBook =
    tree.length === 1 && only?.below.some((branch) => branch.below.length && lengthOf(branch) > LONG);
  return (isBook ? contentsOf(tree.flatMap(allIn).map(({ section }) => section)) : tree).map(chapterOf);
}

const lengthOf = (branch: Branch) => allIn(branch).reduce((sum, { section }) => sum + section.text.length, 0);

function chapterOf({ title, section, below }: Branch): ChapterDraft {
  const opening = section.text ? [{ title: below.length ? '导读' : title, section, below: [] }] : [];
  return { title: title || '导读', lessons: [...opening, ...below].filter(lengthOf).map(lessonOf) };
}

function lessonOf(branch: Branch): LessonDraft {
  const parts = allIn(branch).filter((part) => part === branch || part.section.text);
  const marksOf = ({ section }: Branch) => (section.level > branch.section.level + 1 ? '###' : '##');
  const text = parts
    .map((part) => `${part === branch ? '' : `${marksOf(part)} ${part.title}\n\n`}${part.section.text}`)
    .filter(Boolean)
    .join('\n\n');
  const start = branch.section.page;
  const end = Math.max(...parts.map(({ section }) => section.page));
  return { title: branch.title || '导读', text, pages: { start, end } };
}

/** Without chapters of its own a document is cut into stretches of pages. */
function chaptersByPages(sections: Branch[], pageCount: number): ChapterDraft[] {
  const chapters = new Map<number, LessonDraft[]>();
  for (const branch of sections.filter(lengthOf)) {
    const chapter = Math.floor((branch.section.page - 1) / PAGES_A_CHAPTER);
    chapters.set(chapter, [...(chapters.get(chapter) ?? []), lessonOf(branch)]);
  }
  return [...chapters].map(([chapter, lessons]) => {
    const [start, end] = [
      chapter * PAGES_A_CHAPTER + 1,
      Math.min((chapter + 1) * PAGES_A_CHAPTER, pageCount),
    ];
    return { title: chapters.size > 1 ? `第 ${start}–${end} 页` : '正文', lessons };
  });
}
