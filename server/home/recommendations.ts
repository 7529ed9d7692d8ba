import type { HomeRecommendations } from '@/lib/api/home';
import type { Banks } from '../banks/banks';
import type { Channels } from '../channels/channels';
import type { Courses } from '../courses/courses';
import type { Catalogue } from '../discover/catalogue';
import type { Sent } from '../sent';
import type { Shown } from '../shown';
import type { Store, User } from '../store';
import { preparingFor } from './newcomers';

const MOST = 20;
/** What stands on a guest's home while there is nothing to recommend. */
const WELCOME = { headline: '从一份资料开始', subline: '上传讲义或笔记，让它变成题目、闪卡和课程' };

type Services = { courses: Courses; banks: Banks; channels: Channels; catalogue: Catalogue };

export type Recommendations = ReturnType<typeof openRecommendations>;

/** What others learn with, for whoever has little of their own yet: about what they are preparing for. */
export function openRecommendations(store: Store, { courses, banks, channels, catalogue }: Services) {
  const mostWanted = <Thing>(list: Thing[], countOf: (thing: Thing) => number | null | undefined) =>
    list.toSorted((one, other) => (countOf(other) ?? 0) - (countOf(one) ?? 0));

  return (user: User | null, query: Sent, origin: string): Shown<HomeRecommendations> => {
    const limit = (name: string) => query.count(name, MOST) ?? 1;
    const isAbout = catalogue.isAbout(preparingFor(user));
    const forThem = <Thing extends { user_id: number }>(things: Thing[], about: (thing: Thing) => string) =>
      things.filter((thing) => thing.user_id !== user?.id && isAbout({ about: about(thing) }));
    const openCourses = forThem(courses.market(undefined), ({ title, category }) => `${title} ${category}`);
    const openBanks = forThem(
      banks.market('', {}),
      ({ title, category_name, subcategory_name }) => `${title} ${category_name} ${subcategory_name}`,
    );
    const openChannels = forThem(channels.market(), ({ title, description }) => `${title} ${description}`);
    const openFolders = forThem(
      store.folders.where({ is_public: true, deleted_at: null }),
      ({ title }) => title,
    );
    return {
      ...(user ? {} : WELCOME),
      courses: mostWanted(courses.listed(openCourses, user, origin), ({ learner_count }) => learner_count)
        .filter(({ viewer_fork_course_id }) => !viewer_fork_course_id)
        .slice(0, limit('course_limit')),
      question_banks: mostWanted(
        banks.listed(openBanks, user, origin),
        ({ usage_count }) => usage_count,
      ).slice(0, limit('qb_limit')),
      channels: mostWanted(
        channels.listed(openChannels, user, origin),
        ({ subscriber_count }) => subscriber_count,
      ).slice(0, limit('channel_limit')),
      material_folders: mostWanted(openFolders, ({ fork_count }) => fork_count)
        .slice(0, limit('material_folder_limit'))
        .map(({ id, title, share_token, fork_count }) => ({ id, title, share_token, fork_count })),
    };
  };
}
