import { DEFAULT_EXAM_CATEGORIES } from '@/lib/onboarding';
import type { Banks } from '../banks/banks';
import type { Courses } from '../courses/courses';
import type { Store, User } from '../store';

/** What learners choose from at the start: pupils find their exams beside what the app offers by itself. */
export const CHOICES = DEFAULT_EXAM_CATEGORIES.toSpliced(-1, 0, {
  value: 'school_exam',
  label: '中考 / 高考',
  icon: 'create-outline',
});

/** Where the catalogue has what a choice at the start is about, or what comes closest. */
const SUBJECTS: Record<string, string> = {
  kaoyan: 'politics',
  civil_service: 'civil-service',
  public_institution: 'civil-service',
  internet_campus: 'computing',
  teacher_track: 'teaching',
  law_cert: 'law',
  language_exam: 'languages',
  reading: 'reading',
  school_exam: 'school',
};
/** Empty for guests, for whoever only looks around, and where the choice may mean any subject: "职业资格". */
export const preparingFor = (user: User | null) => SUBJECTS[user?.exam_category ?? ''] ?? '';

type Services = { courses: Courses; banks: Banks };

/** What learners begin with, by what they are preparing for. */
export function openNewcomers(store: Store, { courses, banks }: Services) {
  function give(user: User, exam_category: string) {
    for (const { kind, target_id } of store.starters.where({ exam_category })) {
      const course = kind === 'course' && store.courses.get(target_id);
      const bank = kind === 'question_bank' && store.banks.get(target_id);
      if (course && course.user_id !== user.id) courses.join(user, course);
      if (bank && !store.banks.count({ user_id: user.id, title: bank.title })) banks.give(bank, user);
    }
  }
  return {
    give,
    /** The same choice again brings nothing: what it brought may have been deleted since. */
    choose: (user: User, exam_category: string) =>
      store.together(() => {
        if (exam_category === user.exam_category) return;
        store.users.change(user.id, { exam_category });
        give(user, exam_category);
      }),
  };
}
