import type { HomeRecommendations } from '@/lib/api/home';
import type { Banks } from '../banks/banks';
import type { Channels } from '../channels/channels';
import type { Courses } from '../courses/courses';
import type { Catalogue } from '../discover/catalogue';
import type { Folders } from '../library/folders';
import type { Sent } from '../sent';
import type { Shown } from '../shown';
import type { Store, User } from '../store';
import { preparingFor } from './newcomers';

const MOST = 20;
/** What stands on a guest's home while there is nothing to recommend. */
const WELCOME = { headline: '从一份资料开始', subline: '上传讲义或笔记，让它变成题目、闪卡和课程' };

type Services = {
  courses: Courses;
  banks: Banks;
  channels: Channels;
  folders: Folders;
  catalogue: Catalogue;
};

export type Recommendations = ReturnType<typeof openRecommendations>;

/** Counted before anything is prepared to be shown: of all that is public only a few are. */
const mostWanted = <Thing>(things: Thing[], countOf: (thing: Thing) => number | undefined, most: number) =>
  things
    .map((thing) => ({ thing, count: countOf(thing) ?? 0 }))
    .sort((one, other) => other.count - one.count)
    .slice(0, most)
    .map(({ thing }) => thing);

/** What others learn with, for whoever has little of their own yet: about what they are preparing for. */
export function openRecommendations(
  store: Store,
  { courses, banks, channels, folders, catalogue }: Services,
) {
  return (user: User | null, query: Sent, origin: string): Shown<HomeRecommendations> => {
    const limit = (name: string) => query.count(name, MOST) ?? 1;
    const isAbout = catalogue.isAbout(preparingFor(user));
    const forThem = <Thing extends { user_id: number; title: string }>(
      things: Thing[],
      more: (thing: Thing) => string[] = () => [],
    ) =>
      things.filter(
        (thing) => thing.user_id !== user?.id && isAbout({ about: [thing.title, ...more(thing)].join(' ') }),
      );
    const joined = store.courses.countBy('forked_from_id', { user_id: user?.id ?? 0 });
    const open = forThem(courses.market(undefined), ({ category }) => [category]).filter(
      ({ id }) => !joined.has(id),
    );
    const copies = store.courses.countBy('forked_from_id', { forked_from_id: open.map(({ id }) => id) });
    const openBanks = forThem(banks.market('', {}), ({ category_name, subcategory_name }) => [
      String(category_name),
      String(subcategory_name),
    ]);
    const found = forThem(channels.market(), ({ description }) => [description]);
    const followers = store.subscriptions.countBy('channel_id', { channel_id: found.map(({ id }) => id) });
    return {
      ...(user ? {} : WELCOME),
      courses: courses.listed(
        mostWanted(open, ({ id }) => copies.get(id), limit('course_limit')),
        user,
        origin,
      ),
      question_banks: banks.offered(
        mostWanted(openBanks, banks.countLearners, limit('qb_limit')),
        user,
        origin,
      ),
      channels: channels.listed(
        channels.whole(mostWanted(found, ({ id }) => followers.get(id), limit('channel_limit'))),
        user,
        origin,
      ),
      material_folders: mostWanted(
        forThem(folders.market()),
        ({ fork_count }) => fork_count,
        limit('material_folder_limit'),
      ).map(({ id, title, share_token, fork_count }) => ({ id, title, share_token, fork_count })),
    };
  };
}
