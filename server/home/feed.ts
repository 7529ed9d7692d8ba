import type { HomeLearningFeedItem } from '@/lib/api/home';
import type { Banks } from '../banks/banks';
import type { Channels } from '../channels/channels';
import type { Courses } from '../courses/courses';
import type { Contents } from '../library/contents';
import type { Folders } from '../library/folders';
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

/** Everything that a learner learns with, whatever it is. */
export function openFeed(store: Store, { contents, courses, banks, folders, channels, plans }: Services) {
  function coursesOf(user: User, origin: string) {
    const own = store.courses.where({ user_id: user.id });
    return courses.listed(own, user, origin).map((data): Entry => {
      const sorted_at = data.last_activity_at ?? data.created_at;
      return { kind: 'course', id: data.id, title: data.title, sorted_at, data };
    });
  }

  function banksOf(user: User, origin: string) {
    const rounds = new Map(store.rounds.where({ user_id: user.id }).map((round) => [round.bank_id, round]));
    return banks.listed(banks.of(user), user, origin).map((bank): Entry => {
      const round = rounds.get(bank.id);
      const data = {
        ...bank,
        last_practiced_at: round?.updated_at,
        last_question_index: round?.last_question_index,
        is_unfinished: round && !round.is_completed,
      };
      const sorted_at = round?.updated_at ?? bank.created_at;
      return { kind: 'question_bank', id: bank.id, title: bank.title, sorted_at, data };
    });
  }

  /** What lies in a folder is found there; pictures that were made are few, and stand for themselves. */
  function contentsOf({ id: user_id }: User, origin: string) {
    const kept = { user_id, deleted_at: null };
    const uploads = store.contents.where({ ...kept, folder_id: null, source_type: ['pdf', 'upload'] });
    const pictures = store.contents.where({ ...kept, content_format: 'knowledge_image' });
    const entries = (kind: 'material' | 'ai_created', list: typeof uploads) =>
      contents.listed(list, origin).map((data): Entry => {
        const { id, title, created_at: sorted_at } = data;
        return { kind, id, title: title ?? '', sorted_at, data };
      });
    return [...entries('material', uploads), ...entries('ai_created', pictures)];
  }

  const foldersOf = (user: User) =>
    folders.listed(store.folders.where({ user_id: user.id, parent_id: null, deleted_at: null })).map(
      (data): Entry => ({
        kind: 'folder',
        id: data.id,
        title: data.title,
        sorted_at: data.created_at,
        data,
      }),
    );

  const channelsOf = (user: User, origin: string) =>
    channels.listed(channels.of(user), user, origin).map(
      (data): Entry => ({
        kind: 'channel',
        id: data.id,
        title: data.title,
        sorted_at: data.last_episode_at,
        data,
      }),
    );

  /** A plan is at hand on every day that it has something for. */
  function plansOf({ id: user_id }: User) {
    const own = store.plans.where({ user_id });
    const due = store.schedules
      .where({ plan_id: own.map(({ id }) => id) }, { by: 'scheduled_date' })
      .filter(({ scheduled_date }) => scheduled_date <= today());
    const lastDays = new Map(due.map(({ plan_id, scheduled_date }) => [plan_id, scheduled_date]));
    return plans.listed(own).map((data): Entry => {
      const sorted_at = [data.updated_at ?? '', lastDays.get(data.id) ?? ''].sort().at(-1);
      return { kind: 'plan_board', id: data.id, title: data.title, sorted_at, data };
    });
  }

  return {
    /** The last at hand first. */
    of: (user: User, origin: string) =>
      [
        ...coursesOf(user, origin),
        ...banksOf(user, origin),
        ...contentsOf(user, origin),
        ...foldersOf(user),
        ...channelsOf(user, origin),
        ...plansOf(user),
      ].sort((one, other) => (other.sorted_at ?? '').localeCompare(one.sorted_at ?? '')),
  };
}
