import { getMarketApps, type MarketApp } from '@/lib/api/apps';
import type { Course } from '@/lib/api/courses';
import { type DiscoverFeedItem, getMarketCourses, getMarketQuestionBanks } from '@/lib/api/discover';
import { loadable } from '@/lib/api/loadable';
import type { QuestionBank } from '@/lib/api/question-banks';
import { isOffered } from '@/lib/apps/open-app';
import { coursesOfViewer } from './feed';

const MOST = 40;

export const asCourseItem = (course: Course): DiscoverFeedItem => ({ ...course, kind: 'course' });
export const asBankItem = (bank: QuestionBank): DiscoverFeedItem => ({
  ...bank,
  kind: 'bank',
  author_name: bank.creator_nickname,
  author_avatar: bank.creator_avatar,
});

/** The code in what a friend has sent, alone or with the words around it: "翎学口令：4f…". */
export const shareCodeIn = (typed: string) =>
  /口令[:：]\s*([\w-]+)/.exec(typed)?.[1] ?? /^[0-9a-f]{16}$/.exec(typed)?.[0];

type Asked = { type: string; keyword: string; viewer: number | null };
export type Hits = { courses: Course[]; banks: QuestionBank[]; tools: MarketApp[] };

/** What is public under a keyword, and the tools; "course" and "practice" narrow it down. */
export const searchMarket = loadable(
  'market search',
  async ({ type, keyword, viewer }: Asked): Promise<Hits> => {
    const wantsCourses = type !== 'practice';
    const [own, courses, { items: banks }, tools] = await Promise.all([
      // Without it the viewer's own stand among the rest.
      wantsCourses ? coursesOfViewer(viewer).catch(() => new Set<number>()) : new Set<number>(),
      wantsCourses ? getMarketCourses.orThrow({ limit: MOST, search: keyword }) : [],
      type === 'course' ? { items: [] } : getMarketQuestionBanks.orThrow({ limit: MOST, keyword }),
      type ? [] : getMarketApps.orThrow({ q: keyword }),
    ]);
    return { courses: courses.filter(({ id }) => !own.has(id)), banks, tools: tools.filter(isOffered) };
  },
);
