import type { HomeRecommendations } from '@/lib/api/home';
import type { Banks } from '../banks/banks';
import type { Channels } from '../channels/channels';
import type { Courses } from '../courses/courses';
import type { Sent } from '../sent';
import type { Shown } from '../shown';
import type { Store, User } from '../store';

const MOST = 20;
/** What stands on a guest's home while there is nothing to recommend. */
const WELCOME = { headline: '从一份资料开始', subline: '上传讲义或笔记，让它变成题目、闪卡和课程' };

type Services = { courses: Courses; banks: Banks; channels: Channels };

export type Recommendations = ReturnType<typeof openRecommendations>;

/** What others learn with, for whoever has little of their own yet. */
export function openRecommendations(store: Store, { courses, banks, channels }: Services) {
  const mostWanted = <Thing>(list: Thing[], countOf: (thing: Thing) => number | null | undefined) =>
    list.toSorted((one, other) => (countOf(other) ?? 0) - (countOf(one) ?? 0));

  return (user: User | null, query: Sent, origin: string): Shown<HomeRecommendations> => {
    const limit = (name: string) => query.count(name, MOST) ?? 1;
    const isOthers = ({ user_id }: { user_id: number }) => user_id !== user?.id;
    const open = courses.listed(courses.market(undefined).filter(isOthers), user, origin);
    return {
      ...(user ? {} : WELCOME),
      courses: mostWanted(open, ({ learner_count }) => learner_count)
        .filter(({ viewer_fork_course_id }) => !viewer_fork_course_id)
        .slice(0, limit('course_limit')),
      question_banks: mostWanted(
        banks.listed(banks.market('', {}).filter(isOthers), user, origin),
        ({ usage_count }) => usage_count,
      ).slice(0, limit('qb_limit')),
      channels: mostWanted(
        channels.listed(channels.market().filter(isOthers), user, origin),
        ({ subscriber_count }) => subscriber_count,
      ).slice(0, limit('channel_limit')),
      material_folders: mostWanted(
        store.folders.where({ is_public: true, deleted_at: null }).filter(isOthers),
        ({ fork_count }) => fork_count,
      )
        .slice(0, limit('material_folder_limit'))
        .map(({ id, title, share_token, fork_count }) => ({ id, title, share_token, fork_count })),
    };
  };
}
