import type { HomeLearningFeedItem } from '@/lib/api/home';
import type { Banks } from '../banks/banks';
import type { Channels } from '../channels/channels';
import type { Courses } from '../courses/courses';
import type { Course } from '../courses/records';
import type { Contents } from '../library/contents';
import type { Folders } from '../library/folders';
import type { Content } from '../library/records';
import type { Plans } from '../plans/plans';
import { today } from '../schedules/schedules';
import type { Shown } from '../shown';
import type { Store, User } from '../store';

type Entry = Shown<HomeLearningFeedItem>;
type Services = {
  contents: Contents;
  courses: Courses;
  banks: Banks;
  folders: Folders;
  channels: Channels;
  plans: Plans;
};

export type Feed = ReturnType<typeof openFeed>;

/** Things of one kind, each with when it was last at hand. What lists show of them is found out for a page of them. */
const part = <Thing>(
  things: Thing[],
  timeOf: (thing: Thing) => string | null,
  shown: (things: Thing[]) => Omit<Entry, 'sorted_at'>[],
) => ({
  times: things.map((thing) => timeOf(thing) ?? ''),
  since(time: string) {
    const recent = things.filter((thing) => (timeOf(thing) ?? '') >= time);
    const times = recent.map(timeOf);
    return shown(recent).map((entry, place) => ({ ...entry, sorted_at: times[place] }) as Entry);
  },
});

/** Everything that a learner learns with, whatever it is. */
export function openFeed(store: Store, { contents, courses, banks, folders, channels, plans }: Services) {
  const activeAt = ({ last_activity_at, created_at }: Course) => last_activity_at ?? created_at;
  const createdAt = ({ created_at }: { created_at: string }) => created_at;

  function banksOf(user: User, origin: string) {
    const rounds = new Map(store.rounds.where({ user_id: user.id }).map((round) => [round.bank_id, round]));
    return part(
      banks.of(user),
      ({ id, created_at }) => rounds.get(id)?.updated_at ?? created_at,
      (recent) =>
        banks.listed(recent, user, origin).map((bank) => {
          const round = rounds.get(bank.id);
          const data = {
            ...bank,
            last_practiced_at: round?.updated_at,
            last_question_index: round?.last_question_index,
            is_unfinished: round && !round.is_completed,
          };
          return { kind: 'question_bank', id: bank.id, title: bank.title, data };
        }),
    );
  }

  const contentsAs = (kind: 'material' | 'ai_created', list: Content[], origin: string) =>
    part(list, createdAt, (recent) =>
      contents.listed(recent, origin).map((data) => ({ kind, id: data.id, title: data.title ?? '', data })),
    );

  /** A plan is at hand on every day that it has something for. */
  function plansOf({ id: user_id }: User) {
    const own = store.plans.where({ user_id });
    const due = store.schedules
      .where({ plan_id: own.map(({ id }) => id) }, { by: 'scheduled_date' })
      .filter(({ scheduled_date }) => scheduled_date <= today());
    const lastDays = new Map(due.map(({ plan_id, scheduled_date }) => [plan_id, scheduled_date]));
    return part(
      own,
      ({ id, updated_at }) => [updated_at, lastDays.get(id) ?? ''].sort().at(-1) ?? '',
      (recent) =>
        plans.listed(recent).map((data) => ({ kind: 'plan_board', id: data.id, title: data.title, data })),
    );
  }

  /** Everything, in parts. What lies in a folder is found there; pictures that were made are few, and stand for themselves. */
  function partsOf(user: User, origin: string) {
    const mine = { user_id: user.id };
    const kept = { ...mine, deleted_at: null };
    return [
      part(store.courses.where(mine), activeAt, (recent) =>
        courses
          .listed(recent, user, origin)
          .map((data) => ({ kind: 'course', id: data.id, title: data.title, data })),
      ),
      banksOf(user, origin),
      contentsAs(
        'material',
        store.contents.where({ ...kept, node_id: null, folder_id: null, source_type: ['pdf', 'upload'] }),
        origin,
      ),
      contentsAs('ai_created', store.contents.where({ ...kept, content_format: 'knowledge_image' }), origin),
      part(store.folders.where({ ...kept, parent_id: null }), createdAt, (recent) =>
        folders.listed(recent).map((data) => ({ kind: 'folder', id: data.id, title: data.title, data })),
      ),
      part(
        channels.of(user),
        ({ last_episode_at }) => last_episode_at,
        (recent) =>
          channels
            .listed(recent, user, origin)
            .map((data) => ({ kind: 'channel', id: data.id, title: data.title, data })),
      ),
      plansOf(user),
    ];
  }

  return {
    /** The last at hand first. */
    of(user: User, origin: string, { offset, limit }: { offset: number; limit: number }) {
      const parts = partsOf(user, origin);
      const times = parts.flatMap((one) => one.times).sort((one, other) => other.localeCompare(one));
      const last = times[offset + limit - 1] ?? '';
      const items = parts
        .flatMap((one) => one.since(last))
        .sort((one, other) => (other.sorted_at ?? '').localeCompare(one.sorted_at ?? ''))
        .slice(offset, offset + limit);
      return { items, total: times.length };
    },
  };
}
