import { channelsApi } from '@/lib/api/channels';
import { getDiscoverLearningFeed, getMarketCourses, getMarketQuestionBanks } from '@/lib/api/discover';
import { getHomeOnboardingRecommendations, type HomeRecommendations } from '@/lib/api/home';
import { loadable } from '@/lib/api/loadable';

export const ONE_EACH = { course_limit: 1, qb_limit: 1, channel_limit: 1, material_folder_limit: 1 };

export const hasSome = ({ courses, question_banks, channels, material_folders }: HomeRecommendations) =>
  [courses, question_banks, channels, material_folders].some((list) => list.length);

/** For whoever has little of their own: what the server recommends, else whatever is new among what is public. */
export const recommendations = loadable('home recommendations', async (_: undefined) => {
  const recommended = await getHomeOnboardingRecommendations.quietly(ONE_EACH);
  if (recommended && hasSome(recommended)) return recommended;
  const [courses, { items: question_banks }, channels, materials] = await Promise.all([
    getMarketCourses.quietly({ limit: 1 }),
    getMarketQuestionBanks.quietly({ limit: 1 }),
    channelsApi.discover({ limit: 1, category_key: '__all__' }).catch(() => ({ items: [] })),
    getDiscoverLearningFeed({ kind: 'material', limit: 24 }).catch(() => ({ items: [] })),
  ]);
  const folder = materials.items.find(({ kind }) => kind === 'folder');
  return {
    courses: courses.slice(0, 1),
    question_banks: question_banks.slice(0, 1),
    channels: channels.items.slice(0, 1),
    material_folders: folder ? [{ ...folder, share_token: String(folder.share_token ?? '') }] : [],
  };
});
