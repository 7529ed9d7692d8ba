export type ExamCategory = { value: string; label: string; icon: string };

const JUST_LOOKING = { value: 'just_looking', label: '其他，先看看', icon: 'eye-outline' };

export const DEFAULT_EXAM_CATEGORIES: readonly ExamCategory[] = [
  { value: 'kaoyan', label: '考研', icon: 'library-outline' },
  { value: 'civil_service', label: '考公', icon: 'briefcase-outline' },
  { value: 'public_institution', label: '事业单位', icon: 'business-outline' },
  { value: 'internet_campus', label: '互联网校招', icon: 'laptop-outline' },
  { value: 'teacher_track', label: '教资 / 教师招聘', icon: 'school-outline' },
  { value: 'law_cert', label: '法考', icon: 'scale-outline' },
  { value: 'language_exam', label: '语言考试', icon: 'language-outline' },
  { value: 'professional_cert', label: '职业资格', icon: 'construct-outline' },
  { value: 'reading', label: '读书', icon: 'book-outline' },
  JUST_LOOKING,
];

const wordsOf = (value: unknown) => String(value ?? '').trim();

/** The usable entries of a server's list, or null when there are none. */
export function parseExamCategories(list: unknown): ExamCategory[] | null {
  if (!Array.isArray(list)) return null;
  const usable = list.flatMap((entry) => {
    if (!entry || typeof entry !== 'object') return [];
    const [value, label] = [wordsOf(entry.value), wordsOf(entry.label)];
    return value && label ? [{ value, label, icon: wordsOf(entry.icon) || 'apps-outline' }] : [];
  });
  return usable.length ? usable : null;
}

/** Whoever prepares for nothing yet always finds a place. */
const finalizeExamCategoriesForUi = (list: readonly ExamCategory[]) =>
  list.some(({ value }) => value === JUST_LOOKING.value) ? [...list] : [...list, JUST_LOOKING];

/** What onboarding offers: the server's list, or the built-in one where that has nothing to offer. */
export function normalizeOnboardingConfig(raw: unknown) {
  const { examCategories } = (raw && typeof raw === 'object' ? raw : {}) as { examCategories?: unknown };
  return {
    examCategories: finalizeExamCategoriesForUi(
      parseExamCategories(examCategories) ?? DEFAULT_EXAM_CATEGORIES,
    ),
  };
}

/** Tells the name of a glyph from an emoji or another short text. */
export const isIoniconGlyphName = (text: string) => /^[a-z\d-]{3,}$/i.test(text.trim());
