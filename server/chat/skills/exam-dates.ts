import { examKindLabel } from '@/lib/calendar/exams';
import { DEFAULT_EXAM_CATEGORIES } from '@/lib/onboarding';
import { eventsOf, SERIES, type Series } from '../../exams/series';
import { daysBetween, today } from '../../schedules/schedules';
import { inOrder, isExam } from '../calendar/entries';
import { dateInWords, dayInWords } from '../calendar/in-words';
import { entriesIn } from '../calendar/standing';
import { read } from '../learnt/read';
import type { Entry } from '../records';
import { knownIn } from '../subject';
import { asksFor, type Skill, type Turn } from '../turn';
import { wishOf } from '../wishes';

/** What learners call each exam. */
const CALLED: Record<string, RegExp> = {
  postgraduate: /考研|研究生/,
  cet: /[四六]级/,
  law: /(?<!书)法考|司考|法律职业资格/,
  teacher: /教资|教师资格/,
  accountant: /初会|中会|初级会计|中级会计|会计(考试|资格|证)/,
  'national-service': /国考|国家公务员|考公/,
  'provincial-service': /省考|联考/,
  'public-institutions': /事业(单位|编)/,
};
/** Which of its days is asked for; otherwise the exam itself. */
const STEPS: [asked: RegExp, kind: string][] = [
  [/报/, 'register_start'],
  [/成绩|出分|查分/, 'score_release'],
  [/准考证/, 'admission_card'],
  [/面试|复试/, 'interview'],
];
const EXAM = 'written_exam';

/** Whether a message names what it asks for. */
export const namesThing = ({ message }: Turn) => read(message).parts.some(({ is }) => is === 'thing');
/** The exam that was named last, or else what they have chosen at the start: "法考什么时候报名" – "出分呢". */
function seriesIn(turn: Turn) {
  const { label = '' } = DEFAULT_EXAM_CATEGORIES.find(({ value }) => value === turn.user.exam_category) ?? {};
  const before = namesThing(turn) ? [] : [...turn.before.toReversed(), label];
  return [turn.message, ...before].flatMap(
    (said) => SERIES.find(({ code }) => CALLED[code]?.test(said)) ?? [],
  )[0];
}
/** Those in their own calendar, as far as a message means them: "离考试还有多少天". */
function ownIn(turn: Turn) {
  const exams = inOrder(turn.standing.flatMap(entriesIn)).filter(isExam);
  const likeness = ({ title }: Entry) => knownIn(turn.message, title, 2)?.length ?? 0;
  const most = Math.max(0, ...exams.map(likeness));
  return most || !namesThing(turn) ? exams.filter((one) => likeness(one) === most) : [];
}

/** The next of its days of this kind, else the exam itself; "中级会计" only means one of two. */
export function comingOf(series: Series, kind = EXAM, said = '') {
  const year = Number(today().slice(0, 4));
  const all = [year, year + 1]
    .flatMap((one) => eventsOf([series], one))
    .filter(({ start_date }) => start_date >= today());
  const named = all.filter(({ season_label }) => said.includes(season_label?.split('年')[1] ?? ''));
  const coming = named.length ? named : all;
  return coming.find((event) => event.kind === kind) ?? coming.find((event) => event.kind === EXAM);
}

/** When an exam that many learn for comes next. */
export const examDates: Skill = {
  fits: (turn) => wishOf(turn) === 'examDate' && (ownIn(turn).length > 0 || !!seriesIn(turn)),
  reply(turn) {
    const own = ownIn(turn).map(
      ({ title, date }) => `「${title}」在 **${dateInWords(date)}**，还有 ${daysBetween(today(), date)} 天。`,
    );
    if (own.length) return [{ say: own.join('\n\n') }];
    const series = seriesIn(turn);
    const stepIn = (said: string) => STEPS.find(([asked]) => asked.test(said))?.[1];
    const kind = stepIn(turn.message) ?? stepIn(asksFor(turn));
    const next = series && comingOf(series, kind, asksFor(turn) + turn.message);
    if (!next) return [{ say: '还不知道这场考试的日期，请留意官方公告。' }];
    const { start_date, series_name, season_label } = next;
    const days = daysBetween(today(), start_date);
    const day = `${start_date.slice(0, 4)}年${dayInWords(start_date)}`;
    const unknown = kind && kind !== next.kind ? `还不知道${examKindLabel(kind)}的日期。` : '';
    const say = `${unknown}${series_name}（${season_label}）的${examKindLabel(next.kind)}预计在 **${day}**，还有 ${days} 天。这是按往年推算的，以官方公告为准。在「学习日历」里关注它，就能看到每一步的日子。`;
    return [{ say }];
  },
};
