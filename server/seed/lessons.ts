import { readdirSync, readFileSync } from 'node:fs';
import type { Context } from '../context';
import type { Course } from '../courses/records';
import { addContent, nameOf } from './library';

/** What a lesson is that isn't there to be read. */
const EXERCISES: Record<string, string> = { flashcard: 'practice', quiz: 'quiz' };

/** Fills a course from its folder, which has a folder for each chapter and a file for each lesson. */
export async function addLessons(context: Context, course: Course, home: URL) {
  const { store, courses } = context;
  const { id: course_id, user_id } = course;
  const chapters = readdirSync(home).filter((name) => nameOf(name).title);
  for (const [place, chapter] of chapters.sort().entries()) {
    const { title } = nameOf(chapter);
    const node = { course_id, node_type: 'chapter', title, sort_order: place };
    const { id: parent_id } = store.courseNodes.add(node);
    const inside = new URL(`${chapter}/`, home);
    for (const [sort_order, file] of readdirSync(inside).sort().entries()) {
      const { title, ending } = nameOf(file);
      const text = readFileSync(new URL(file, inside), 'utf8');
      const lesson = { title, sort_order, parent_id };
      if (ending === 'md') {
        courses.addLesson(course, lesson, text.trim());
        continue;
      }
      const content = await addContent(context, { user_id, folder_id: null }, { title, ending, text });
      const { id: content_id, content_format: item_type } = content;
      const node = store.courseNodes.add({
        ...lesson,
        course_id,
        node_type: EXERCISES[item_type] ?? 'lesson',
      });
      store.contents.change(content_id, { node_id: node.id });
      courses.addItem(node, { content_id, title, item_type });
    }
  }
}
