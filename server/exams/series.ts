import type { ExamCalendarEvent } from '@/lib/api/exam-calendar';
import { dayAfter } from '../schedules/schedules';

type Milestone = {
  kind: string;
  /** "12-20", as in the year of the example; other years have it on the same weekday. */
  day: string;
  season?: string;
  /** It ends an exam of the year before. */
  isOfLastYear?: boolean;
  note?: string;
};
export type Series = {
  id: number;
  code: string;
  name: string;
  icon: string;
  category: 'standardized' | 'recruitment';
  region?: string;
  milestones: Milestone[];
};

const on = (kind: string, day: string, season?: string, note?: string): Milestone => ({
  kind,
  day,
  season,
  note,
});

/** The exams that many learn for, and when each of their steps usually comes. */
export const SERIES: Series[] = [
  {
    id: 1,
    code: 'postgraduate',
    name: '全国硕士研究生招生考试',
    icon: '🎓',
    category: 'standardized',
    milestones: [
      on('score_release', '02-24'),
      on('interview', '03-28', undefined, '各校复试时间不同，以学校通知为准'),
      on('register_start', '10-16'),
      on('register_end', '10-27'),
      on('admission_card', '12-10'),
      on('written_exam', '12-19', undefined, '第一天'),
      on('written_exam', '12-20', undefined, '第二天'),
    ],
  },
  {
    id: 2,
    code: 'cet',
    name: '大学英语四六级考试',
    icon: '🔤',
    category: 'standardized',
    milestones: [
      on('register_start', '03-18', '上半年'),
      on('written_exam', '06-13', '上半年'),
      on('score_release', '08-25', '上半年'),
      on('register_start', '09-15', '下半年'),
      on('written_exam', '12-12', '下半年'),
      { ...on('score_release', '02-26', '下半年'), isOfLastYear: true },
    ],
  },
  {
    id: 3,
    code: 'law',
    name: '国家统一法律职业资格考试',
    icon: '⚖️',
    category: 'standardized',
    milestones: [
      on('register_start', '06-15'),
      on('register_end', '06-30'),
      on('payment_deadline', '07-05'),
      on('written_exam', '09-12', '客观题'),
      on('written_exam', '10-18', '主观题'),
      on('score_release', '11-28', '主观题'),
    ],
  },
  {
    id: 4,
    code: 'teacher',
    name: '中小学教师资格考试',
    icon: '🍎',
    category: 'standardized',
    milestones: [
      on('register_start', '01-08', '上半年'),
      on('register_end', '01-11', '上半年'),
      on('written_exam', '03-07', '上半年'),
      on('score_release', '04-15', '上半年'),
      on('register_start', '07-05', '下半年'),
      on('written_exam', '09-19', '下半年'),
      on('score_release', '11-09', '下半年'),
    ],
  },
  {
    id: 5,
    code: 'accountant',
    name: '会计专业技术资格考试',
    icon: '🧮',
    category: 'standardized',
    milestones: [
      on('register_start', '01-05', '初级'),
      on('register_end', '01-25', '初级'),
      on('written_exam', '05-16', '初级'),
      on('written_exam', '09-05', '中级'),
    ],
  },
  {
    id: 6,
    code: 'national-service',
    name: '中央机关公务员招录',
    icon: '🏛️',
    category: 'recruitment',
    region: '全国',
    milestones: [
      on('announcement', '10-14'),
      on('register_start', '10-15'),
      on('register_end', '10-24'),
      on('written_exam', '11-29'),
      on('score_release', '01-14'),
    ],
  },
  {
    id: 7,
    code: 'provincial-service',
    name: '多省公务员联考',
    icon: '📝',
    category: 'recruitment',
    region: '多省',
    milestones: [
      on('announcement', '01-10'),
      on('register_end', '01-22'),
      on('written_exam', '03-14'),
      on('score_release', '04-10'),
    ],
  },
  {
    id: 8,
    code: 'public-institutions',
    name: '事业单位公开招聘联考',
    icon: '🏥',
    category: 'recruitment',
    region: '多省',
    milestones: [on('register_start', '02-25'), on('written_exam', '05-23'), on('announcement', '12-28')],
  },
];

const EXAMPLE = 2026;
/** Exams keep to their weekday: the nearest day of that year that falls on it. */
function dayOf(year: number, day: string) {
  const weekdayIn = (one: number) => new Date(`${one}-${day}T00:00:00Z`).getUTCDay();
  return dayAfter(`${year}-${day}`, ((weekdayIn(EXAMPLE) - weekdayIn(year) + 10) % 7) - 3);
}

/** The steps of a year, on the days on which they usually come: none of them is settled. */
export function eventsOf(series: Series[], year: number) {
  return series
    .flatMap(({ id, code, name, icon, region, milestones }) =>
      milestones.map(
        ({ kind, day, season, isOfLastYear, note }, place): ExamCalendarEvent & { start_date: string } => ({
          milestone_id: (year * 100 + id) * 100 + place,
          series_id: id,
          series_code: code,
          series_name: name,
          series_icon: icon,
          kind,
          season_label: `${isOfLastYear ? year - 1 : year} 年${season ?? ''}`,
          region,
          is_confirmed: false,
          note,
          start_date: dayOf(year, day),
        }),
      ),
    )
    .sort((one, other) => one.start_date.localeCompare(other.start_date));
}
