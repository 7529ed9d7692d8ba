import type { Context } from '../context';
import { addLessons } from './lessons';
import { authorOf } from './people';

/** The course on this app that everybody gets who signs up. */
export async function seedGuide(context: Context) {
  const course = context.store.courses.add({
    user_id: authorOf(context.store, '林知行').id,
    title: 'Quorvel 快速上手指南',
    description: '八节短课，每节一两分钟：收进资料，生成内容，用闪卡和题目记住它。',
    category: '新手指南',
    icon: '🧭',
    course_type: 'onboarding_guide',
    for_newcomers: true,
  });
  await addLessons(context, course, new URL('guide/', import.meta.url));
}
