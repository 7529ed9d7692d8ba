import type { Helpers } from '../helpers/helpers';
import type { Contents } from '../library/contents';
import { termsIn } from '../making/answers/question';
import { type Lesson, WORKDAYS } from '../making/courses/plan';
import type { Store } from '../store';
import { broughtOn, sectionsOf } from '../study/subjects';
import type { Plan } from './records';

/** Whatever a plan is for, it may be called so, and "11" of "11月" tells nothing. */
const OF_PLANS = /计划|安排|学习|复习|备考|考试|冲刺|突击|期[中末]|^\P{L}+$/u;

const AND = /[\s，,、]+|[和与及](?=.{2})/;

/** What a plan without a course has to teach: the sections of the learner's own documents on its subject, some together where there are many. */
export async function ownLessons(
  { helpers, ...context }: { store: Store; contents: Contents; helpers: Helpers },
  { user_id, title, total_weeks }: Plan,
): Promise<Lesson[]> {
  const user = context.store.users.get(user_id);
  if (!user) return [];
  // "中级会计 实务和经济法 2027年9月考"
  const named = title.split(AND).flatMap((part) => {
    const words = termsIn(part).flatMap(({ word }) => (word.length < 2 || OF_PLANS.test(word) ? [] : word));
    return words.length ? [words] : [];
  });
  const found = await Promise.all(named.map((words) => broughtOn(context, user, words.join(''), words)));
  const texts = [...new Map(found.flat().map((one) => [one.title, one])).values()];
  const sections = await sectionsOf(helpers, user, texts);
  const each = Math.ceil(sections.length / (total_weeks * (WORKDAYS - 1)));
  return sections.flatMap((first, place) => {
    if (place % each) return [];
    const last = sections[Math.min(place + each, sections.length) - 1] ?? first;
    return { ...first, title: last === first ? first.title : `${first.title}」到「${last.title}` };
  });
}
