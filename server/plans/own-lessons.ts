import type { Helpers } from '../helpers/helpers';
import type { Contents } from '../library/contents';
import { termsIn } from '../making/answers/question';
import { type Lesson, WORKDAYS } from '../making/courses/plan';
import type { Store } from '../store';
import { broughtOn, sectionsOf } from '../study/subjects';
import type { Plan } from './records';

/** Whatever a plan is for, it may be called so, and "11" of "11月" tells nothing. */
const OF_PLANS = /计划|安排|学习|复习|备考|考试|冲刺|突击|期[中末]|^\P{L}+$/u;

/** What a plan without a course has to teach: the sections of the learner's own documents on its subject, some together where there are many. */
export async function ownLessons(
  { helpers, ...context }: { store: Store; contents: Contents; helpers: Helpers },
  { user_id, title, total_weeks }: Plan,
): Promise<Lesson[]> {
  const user = context.store.users.get(user_id);
  const words = termsIn(title).flatMap(({ word }) => (OF_PLANS.test(word) ? [] : word));
  if (!user || !words.length) return [];
  const texts = await broughtOn(context, user, words.join(''), words);
  const sections = await sectionsOf(helpers, user, texts);
  const each = Math.ceil(sections.length / (total_weeks * (WORKDAYS - 1)));
  return sections.flatMap((first, place) => {
    if (place % each) return [];
    const last = sections[Math.min(place + each, sections.length) - 1] ?? first;
    return { ...first, title: last === first ? first.title : `${first.title}」到「${last.title}` };
  });
}
