import { readdirSync, readFileSync } from 'node:fs';
import type { Context } from '../context';
import { addContent, nameOf } from './library';
import { authorOf } from './people';

const home = new URL('guide/', import.meta.url);
/** What a lesson is that isn't there to be read. */
const EXERCISES: Record<string, string> = { flashcard: 'practice', quiz: 'quiz' };

/** The course on this app that everybody gets who signs up: a folder for each chapter, a file for each lesson. */
export async function seedGuide(context: Context) {
  const { store, courses } = context;
  const { id: user_id } = authorOf(store, '林知行');
  const course = store.courses.add({
    user_id,
    title: 'Quorvel 快速上手指南',
    description: '八节短课，每节一两分钟：收进资料，生成内容，用闪卡和题目记住它。',
    category: '新手指南',
    icon: '🧭',
    course_type: 'onboarding_guide',
    for_newcomers: true,
  });
  for (const [place, chapter] of readdirSync(home).sort().entries()) {
    const { title } = nameOf(chapter);
    const node = { course_id: course.id, node_type: 'chapter', title, sort_order: place };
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
        course_id: course.id,
        node_type: EXERCISES[item_type] ?? 'lesson',
      });
      store.contents.change(content_id, { node_id: node.id });
      courses.addItem(node, { content_id, title, item_type });
    }
  }
}
