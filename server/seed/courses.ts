/*
 * Adds three public courses and takes the learner into one of them. `partsOf` cuts each text at
 * its headings, but each course is built in its own way: page by page, by the depth of headings,
 * or week by week. The order in `seedCourses` counts: `addSummary` has finished with the criminal
 * law course before `beginCourse` joins it and studies the first lessons of its outline.
 */
import { readFileSync } from 'node:fs';
import { isLesson } from '@/lib/courses/outline';
import { daysAgo } from '../clock';
import type { Context } from '../context';
import type { Course } from '../courses/records';
import { learnerOf } from './learner';
import { printPaper } from './paper';
import { authorOf } from './people';
import { addSummary } from './summary-lesson';

const read = (name: string) => readFileSync(new URL(`courses/${name}.md`, import.meta.url), 'utf8');

/** Public courses of one author: one made from a book, one of nested sections, and one that grows every week. */
export async function seedCourses(context: Context) {
  await addBook(context);
  const criminalLaw = addTree(context);
  await addSummary(context, criminalLaw);
  addWeekly(context);
  beginCourse(context, criminalLaw);
}

const shared = { category: '法考', is_public: true };

/** Before the first page that the book counts stand its cover and its contents. */
const FRONT_PAGES = 2;

async function addBook(context: Context) {
  const { store, contents, courses } = context;
  const author = authorOf(store, '周以宁');
  const title = '八个故事读懂合同编';
  const name = `${title}.pdf`;
  const text = read('contracts');
  const place = { user_id: author.id, folder_id: null };
  const book = await contents.addFile(place, { name, content: await printPaper(title, text, FRONT_PAGES) });
  const course = store.courses.add({
    ...shared,
    user_id: author.id,
    title,
    icon: '📕',
    description:
      '每一节从一个日常故事开始，看看价目表、健身卡和婚纱背后的法条。适合第一次接触合同编的考生，每天一节，八天读完。',
    source_type: 'pdf',
    source_file: book.file,
    source_file_name: name,
    source_content_id: book.id,
    source_page_offset: FRONT_PAGES,
    created_at: daysAgo(33),
    updated_at: daysAgo(12),
  });
  let parent_id = 0;
  // A line of `---` ends a page. The front pages are skipped but still counted, so the first page
  // after them has place 0 and number 2 + 0 + 1 = 3.
  for (const [place, page] of text.split('\n---\n').slice(FRONT_PAGES).entries()) {
    for (const part of partsOf(page)) {
      const node = { title: part.title, sort_order: place };
      const number = FRONT_PAGES + place + 1;
      const pages = { start: number, end: number };
      // A heading with text becomes a lesson, and a bare one the chapter for what follows.
      // `parent_id` lives outside both loops, so lessons on later pages stay in that chapter until
      // the next bare heading.
      if (part.text) courses.addLesson(course, { ...node, parent_id, pages }, part.text);
      else parent_id = store.courseNodes.add({ ...node, course_id: course.id, node_type: 'chapter' }).id;
    }
  }
}

function addTree({ store, courses }: Context) {
  const course = store.courses.add({
    ...shared,
    user_id: authorOf(store, '周以宁').id,
    title: '刑法总则 · 从案例看懂体系',
    icon: '⚖️',
    description: '把总则拆成五个问题：什么是犯罪，什么不是，没做完怎么算，几个人怎么分，最后怎么罚。',
    difficulty: 'intermediate',
    created_at: daysAgo(47),
    updated_at: daysAgo(5),
  });
  // The headings around the next one, outermost first.
  const above: { id: number; level: number }[] = [];
  for (const [sort_order, { level, title, text }] of partsOf(read('criminal-law')).entries()) {
    // Whatever is as deep or deeper can't be the parent. After levels 1, 2 and 3, another 2
    // removes the 3 and the 2 and goes below the 1. An empty list counts as 0 and ends the loop.
    while ((above.at(-1)?.level ?? 0) >= level) above.pop();
    const node = { title, sort_order, parent_id: above.at(-1)?.id ?? null };
    const node_type = level === 1 ? 'chapter' : 'section';
    const { id } = text
      ? courses.addLesson(course, node, text)
      : store.courseNodes.add({ ...node, node_type, course_id: course.id });
    // Lessons are put here too, so deeper headings can stand below a heading that has text.
    above.push({ id, level });
  }
  return course;
}

function addWeekly({ store, courses }: Context) {
  // Cuts before each heading of the first level and keeps it with its week. Deeper ones don't
  // match, because a space has to follow the first `#`.
  const weeks = read('civil-code-weekly').split(/^(?=# )/m);
  const course = store.courses.add({
    ...shared,
    user_id: authorOf(store, '周以宁').id,
    title: '每周一条民法典',
    icon: '📮',
    description: '每周更新一条，先讲它管什么事，再给一个例子。',
    layout: 'timeline',
    created_at: daysAgo(7 * weeks.length),
    updated_at: daysAgo(1),
  });
  const { id: course_id } = course;
  // Runs on through all weeks, so lessons keep one order across batches.
  let sort_order = 0;
  for (const [week, text] of weeks.entries()) {
    const [{ title = '', text: note = '' } = {}, ...lessons] = partsOf(text);
    // The last week is a day old, and each one before it 7 days older: of 5 weeks the first is 1 +
    // 7 × 4 = 29 days old, younger than the course with its 35.
    const created_at = daysAgo(1 + 7 * (weeks.length - 1 - week));
    const { id: batch_id } = store.courseBatches.add({ course_id, title, note, created_at });
    for (const lesson of lessons)
      courses.addLesson(course, { title: lesson.title, sort_order: sort_order++, batch_id }, lesson.text);
  }
}

/** The headings of a text, each with what stands right below it. */
function partsOf(text: string) {
  // The lookahead leaves each heading at the start of its part. Text before the first heading has
  // no `#` in front and is dropped below.
  return text.split(/^(?=#+ )/m).flatMap((part) => {
    const [head = '', ...below] = part.split('\n');
    const [marks = '', ...title] = head.split(' ');
    return marks.startsWith('#')
      ? { level: marks.length, title: title.join(' '), text: below.join('\n').trim() }
      : [];
  });
}

/** The learner has joined, and is in the middle of what sums up the first chapter. */
function beginCourse({ store, courses, lessons }: Context, original: Course) {
  const learner = learnerOf(store);
  const course = courses.join(learner, original);
  for (const lesson of lessons.outline(course, learner).filter(isLesson).slice(0, 5)) {
    const text = store.nodeItems.first({ node_id: lesson.id });
    if (text) lessons.study(learner, text.id, { isDone: true });
  }
  // Done last, so that these dates stand after the joining and studying above.
  store.courses.change(course.id, { created_at: daysAgo(6), last_activity_at: daysAgo(1) });
}
