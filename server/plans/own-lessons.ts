import { isAbout } from '../chat/about';
import { isDocument } from '../generation/known';
import type { Helpers } from '../helpers/helpers';
import type { Contents } from '../library/contents';
import { termsIn } from '../making/answers/question';
import { type Lesson, WORKDAYS } from '../making/courses/plan';
import type { Store } from '../store';
import type { Plan } from './records';

/** Whatever a plan is for, it may be called so, and "11" of "11月" tells nothing. */
const OF_PLANS = /计划|安排|学习|复习|备考|考试|冲刺|突击|期[中末]|^\P{L}+$/u;

/** What a plan without a course has to teach: the sections of the learner's own documents on its subject. */
export async function ownLessons(
  { store, contents, helpers }: { store: Store; contents: Contents; helpers: Helpers },
  { user_id, title, total_weeks }: Plan,
): Promise<Lesson[]> {
  const words = termsIn(title).flatMap(({ word }) => (OF_PLANS.test(word) ? [] : word));
  if (!words.length) return [];
  const folders = new Map(store.folders.where({ user_id }).map((folder) => [folder.id, folder.title]));
  const documents = store.contents
    .where({ user_id, node_id: null, deleted_at: null })
    .filter(isDocument)
    .filter((one) => isAbout({ words }, `${one.title} ${folders.get(one.folder_id ?? 0)}`))
    .slice(0, total_weeks);
  const most = { maxChapters: Math.ceil(total_weeks / documents.length), maxLessons: WORKDAYS - 1 };
  const lessons: Lesson[] = [];
  for (const document of documents) {
    const sections = await contents
      .wordsOf(document)
      .then((pages) => helpers.ask(user_id, 'makeCourse', pages, most))
      .then(({ chapters }) => chapters.flatMap((chapter) => chapter.lessons))
      // Of what can't be read, the name is known.
      .catch(() => []);
    const names =
      sections.length > 1 ? sections.map((one) => `${document.title}：${one.title}`) : [document.title];
    lessons.push(...names.map((name) => ({ id: null, title: name, course_id: null })));
  }
  return lessons;
}
