import { type Branch, sectionsOf, treeOf } from './sections';

export type LessonDraft = { title: string; text: string; pages: { start: number; end: number } };
export type ChapterDraft = { title: string; lessons: LessonDraft[] };
type Limits = { maxChapters: number; maxLessons: number };

const PAGES_A_CHAPTER = 8;

/** A course on a document: a chapter for each of its own, with a lesson for each section. */
export function makeCourse(pages: string[], { maxChapters, maxLessons }: Limits) {
  const sections = sectionsOf(pages);
  const tree = treeOf(sections);
  // One heading over everything is the document's title.
  const roots = tree.length === 1 && tree[0]?.below.length ? tree[0].below : tree;
  const hasChapters = roots.some(({ below }) => below.length);
  const chapters = hasChapters ? roots.map(chapterOf) : chaptersByPages(roots, pages.length);
  return {
    entries: sections.length,
    source: hasChapters ? 'text_heading' : 'text_fallback',
    chapters: chapters
      .slice(0, maxChapters)
      .map(({ title, lessons }) => ({ title, lessons: lessons.slice(0, maxLessons) })),
  };
}

const flat = (branch: Branch): Branch[] => [branch, ...branch.below.flatMap(flat)];

function lessonOf(branch: Branch): LessonDraft {
  const parts = flat(branch);
  const text = parts
    .map((part) => (part === branch ? part.text : `## ${part.title}\n\n${part.text}`))
    .filter(Boolean)
    .join('\n\n');
  const start = branch.page;
  return {
    title: branch.title || '导读',
    text,
    pages: { start, end: Math.max(...parts.map(({ page }) => page)) },
  };
}

function chapterOf(branch: Branch): ChapterDraft {
  const opening = branch.text || !branch.below.length ? [{ ...branch, below: [] }] : [];
  return { title: branch.title, lessons: [...opening, ...branch.below].map(lessonOf) };
}

/** Without chapters of its own a document is cut into stretches of pages. */
function chaptersByPages(sections: Branch[], pageCount: number): ChapterDraft[] {
  const chapters = new Map<number, LessonDraft[]>();
  for (const section of sections) {
    const chapter = Math.floor((section.page - 1) / PAGES_A_CHAPTER);
    chapters.set(chapter, [...(chapters.get(chapter) ?? []), lessonOf(section)]);
  }
  return [...chapters].map(([chapter, lessons]) => {
    const [start, end] = [
      chapter * PAGES_A_CHAPTER + 1,
      Math.min((chapter + 1) * PAGES_A_CHAPTER, pageCount),
    ];
    return { title: chapters.size > 1 ? `第 ${start}–${end} 页` : (lessons[0]?.title ?? '正文'), lessons };
  });
}
