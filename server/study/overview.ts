import type { StudyCount, StudyOverview } from '@/lib/api/study-records';
import type { Banks } from '../banks/banks';
import type { Round } from '../banks/records';
import { DAY } from '../clock';
import type { Schedules } from '../schedules/schedules';
import type { Store, User } from '../store';
import { timesOf } from './round-times';
import type { Study } from './study';

export type Overview = ReturnType<typeof openOverview>;

const DATE = '2026-03-06'.length;

type Services = { study: Study; schedules: Schedules; banks: Banks };

/** What learners have studied, counted and in a row. */
export function openOverview(store: Store, { study, schedules, banks }: Services) {
  const { studySessions, rounds, courses, lastVerdicts, itemNotes } = store;
  const titlesOf = (list: { id: number; title: string }[]) =>
    new Map(list.map(({ id, title }) => [id, title]));
  /** One that was only looked at is no practice. */
  const LOOKED_AT = { duration_seconds: 0, is_completed: false };
  const isPractice = ({ duration_seconds, is_completed }: Round) => duration_seconds > 0 || is_completed;

  function counted(user: User, since: string, ahead: number) {
    const at = (time: string) => new Date(Date.parse(time) + ahead * 60_000).toISOString();
    const from = new Date(Date.parse(since) - DAY).toISOString();
    const sessions = studySessions.pick(
      { user_id: user.id },
      ['started_at', 'duration_seconds', 'session_type', 'course_id'],
      { by: 'started_at', since: from },
    );
    const practised = rounds
      .where({ user_id: user.id }, { by: 'updated_at', since: from })
      .filter(isPractice);
    const courseTitles = titlesOf(
      courses.where({ id: sessions.flatMap(({ course_id }) => course_id ?? []) }),
    );
    const bankTitles = titlesOf(store.banks.where({ id: practised.map(({ bank_id }) => bank_id) }));

    const counts = new Map<string, StudyCount>();
    function add(time: string, seconds: number, thing: Pick<StudyCount, 'type' | 'id' | 'title'>) {
      const local = at(time);
      const day = local.slice(0, DATE);
      if (day < since) return;
      const hour = Number(local.slice(11, 13));
      const key = [day, hour, thing.type, thing.id].join();
      const before = counts.get(key) ?? { day, hour, ...thing, count: 0, seconds: 0 };
      counts.set(key, { ...before, count: before.count + 1, seconds: before.seconds + seconds });
    }
    for (const { started_at, duration_seconds, session_type: type, course_id: id } of sessions)
      add(started_at, duration_seconds, { type, id, title: courseTitles.get(id ?? 0) ?? null });
    for (const round of practised) {
      const { bank_id: id } = round;
      for (const { at, seconds } of timesOf(round))
        if (seconds) add(at, seconds, { type: 'question_bank', id, title: bankTitles.get(id) ?? null });
    }
    return [...counts.values()];
  }

  function studiedBy({ id: user_id }: User) {
    const practised = rounds.count({ user_id }) - rounds.count({ user_id, ...LOOKED_AT });
    return studySessions.count({ user_id }) + practised;
  }

  return {
    of(user: User, since: string, today: string, ahead: number): StudyOverview {
      const mine = { user_id: user.id };
      const studied = counted(user, since, ahead);
      const due = schedules.between(user, today, today);
      const open = banks.of(user);
      const inOpen = { ...mine, bank_id: open.map(({ id }) => id) };
      const wrong = lastVerdicts.countBy('bank_id', { ...inOpen, is_correct: false });
      const notes = itemNotes.countBy('bank_id', inOpen);
      return {
        studied,
        schedule: {
          total: due.length,
          completed: due.filter(({ status }) => status === 'completed').length,
        },
        has_studied: studied.length > 0 || studiedBy(user) > 0,
        has_courses: courses.count(mine) > 0,
        banks: open.map(({ id, title }) => ({
          id,
          title,
          wrong: wrong.get(id) ?? 0,
          notes: notes.get(id) ?? 0,
        })),
        unknown_cards: study.countUnknown(user),
        favorites: store.itemFavorites.count(inOpen) + study.starred(user).length,
      };
    },

    /** Everything that was studied, the newest first. */
    timeline(user: User, { limit, offset }: { limit: number; offset: number }) {
      const mine = { user_id: user.id };
      const first = { newest: true, limit: limit + offset };
      const sessions = studySessions.where(mine, { ...first, by: 'started_at' });
      const more = limit + offset + rounds.count({ ...mine, ...LOOKED_AT });
      const practised = rounds
        .where(mine, { by: 'updated_at', newest: true, limit: more })
        .filter(isPractice);
      return [
        ...sessions.map((session) => ({ time: session.started_at, session })),
        ...practised.map((round) => ({ time: round.updated_at, round })),
      ]
        .sort((one, other) => other.time.localeCompare(one.time))
        .slice(offset, offset + limit);
    },
    studiedBy,
  };
}
