import type { Course } from '@/lib/api/courses';
import { parseBackendTime } from '@/lib/time';

/** "含 3 个章节 · 12 个小节", or nothing of an empty course. */
export function structureText({ path_structure_count = 0, lesson_unit_count = 0 }: Partial<Course>) {
  if (path_structure_count > 0 && lesson_unit_count > 0)
    return `含 ${path_structure_count} 个章节 · ${lesson_unit_count} 个小节`;
  if (lesson_unit_count > 0) return `共 ${lesson_unit_count} 个小节`;
  return path_structure_count > 0 ? `含 ${path_structure_count} 个章节` : '';
}

export const DIFFICULTIES = { beginner: '入门', intermediate: '进阶', advanced: '高级' };

/** Any other word is shown as it stands. */
export const difficultyLabel = ({ difficulty }: Pick<Course, 'difficulty'>) =>
  DIFFICULTIES[difficulty as keyof typeof DIFFICULTIES] ?? difficulty ?? '';

/** "25.3.7 更新", or nothing where no time is known. */
export function updatedText({ updated_at, created_at }: Pick<Course, 'updated_at' | 'created_at'>) {
  const time = parseBackendTime(updated_at ?? created_at);
  if (Number.isNaN(time.getTime())) return '';
  return `${String(time.getFullYear()).slice(-2)}.${time.getMonth() + 1}.${time.getDate()} 更新`;
}
