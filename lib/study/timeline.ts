/*
 * Turns an entry of the timeline into a headline, a row of details and whether it was completed.
 * `summaryOf` splits by `kind`, because study rounds and bank rounds carry different fields, and
 * leaves times, durations and verdicts to the helpers above it. The present moment is passed in by
 * the caller. A detail that is lacking becomes an empty string and keeps its place in the row.
 */
import type { RecentPracticeSession } from '@/lib/api/practice-sessions';
import type { StudyTimelineEntry } from '@/lib/api/study-records';
import { calendarDiffDays, monthDay, parseBackendTime } from '@/lib/time';

/**
 * A type that isn't listed is shown by its raw name.
 */
const TYPES: Record<string, string> = { flashcard: '闪卡', quiz: '测验', cloze: '填空' };
/**
 * Looked up by the whole name first, then by the part before the first underscore: "wrong_book" is
 * found at once, "exam_4" by way of "exam". An unknown mode is shown as it came.
 */
const MODES: Record<string, string> = {
  chapter: '章节',
  random: '随机',
  all: '全部',
  review: '复习',
  wrong_book: '错题',
  wrong: '错题',
  favorite: '收藏',
  exam: '模考',
  difficulty: '困难题',
  tag: '重点题',
  type: '题型',
  late: '交卷后收到',
};
/** Some go on with what they are about: "exam_4", "difficulty_hard". */
const modeText = (mode: string) => MODES[mode] ?? MODES[mode.split('_')[0] ?? ''] ?? mode;

/** "今天 08:05", "昨天 23:50", then the date, with its year where that is another. */
export function formatSmartWhen(text: string | null | undefined, now: Date) {
  const time = parseBackendTime(text);
  // A time that can't be read is shown as the text that came, and a missing one as nothing.
  if (Number.isNaN(time.getTime())) return text ?? '';
  const clock = [time.getHours(), time.getMinutes()].map((part) => String(part).padStart(2, '0')).join(':');
  const days = calendarDiffDays(text, now);
  if (days === 0) return `今天 ${clock}`;
  if (days === 1) return `昨天 ${clock}`;
  // Reached for whatever is neither today nor yesterday.
  if (time.getFullYear() === now.getFullYear()) return `${monthDay(time)} ${clock}`;
  return `${time.getFullYear()}/${time.getMonth() + 1}/${time.getDate()} ${clock}`;
}

/**
 * 125 gives "2 分 5 秒", 120 just "2 分", and 45 or 0 the seconds alone.
 */
export function secondsText(seconds: number) {
  const [minutes, rest] = [Math.floor(seconds / 60), seconds % 60];
  if (!minutes) return `${rest} 秒`;
  return rest ? `${minutes} 分 ${rest} 秒` : `${minutes} 分`;
}

function verdictsOf(round: RecentPracticeSession) {
  const { practice_mode, is_completed, answered_count, correct_count, wrong_count } = round;
  // Answers that nobody has judged yet: 10 answered, 6 right and 3 wrong leave 1, shown as "待评1".
  const open = answered_count - correct_count - wrong_count;
  // An exam can keep that to itself until it is handed in.
  if (open && open === answered_count && !is_completed && practice_mode.startsWith('exam'))
    return '交卷后显示对错';
  return `对${correct_count}错${wrong_count}${open ? `待评${open}` : ''}`;
}

/**
 * The prefix keeps a study round and a bank round apart when their ids are the same number.
 */
export const keyOf = ({ kind, data }: StudyTimelineEntry) =>
  kind === 'study' ? `study-${data.id}` : `bank-${data.session_id}`;

/** What was studied, and how it went. */
export function summaryOf(entry: StudyTimelineEntry, now: Date) {
  if (entry.kind === 'study') {
    const { session_type, duration_seconds, total_count, correct_count, wrong_count, skip_count } =
      entry.data;
    // The time shown is that of completion, else of the beginning, else of the record itself.
    const { score, is_completed, completed_at, started_at, created_at } = entry.data;
    const { content_title, course_id, course_title } = entry.data;
    return {
      headline: TYPES[session_type] ?? session_type,
      details: [
        content_title,
        secondsText(duration_seconds),
        `题${total_count ?? 0}`,
        `对${correct_count ?? 0}错${wrong_count ?? 0}`,
        `跳${skip_count ?? 0}`,
        `${score ?? 0}分`,
        course_title || (course_id ? `课程 #${course_id}` : ''),
        formatSmartWhen(completed_at || started_at || created_at, now),
      ],
      isCompleted: is_completed,
    };
  }
  // `round` lacks the fields picked out here, `practice_mode` among them, which is why
  // `verdictsOf` gets the whole `entry.data` below.
  const { bank_id, bank_title, group_id, practice_mode, duration_seconds, ...round } = entry.data;
  return {
    headline: bank_title || `题库 #${bank_id}`,
    details: [
      secondsText(duration_seconds),
      `${round.answered_count}/${round.total_count}题`,
      verdictsOf(entry.data),
      modeText(practice_mode),
      group_id ? `分组${group_id}` : '',
      formatSmartWhen(round.finished_at || round.updated_at || round.created_at, now),
    ],
    isCompleted: round.is_completed,
  };
}
