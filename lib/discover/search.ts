import { getMarketApps, type MarketApp } from '@/lib/api/apps';
import { type Course, getCourses } from '@/lib/api/courses';
import { type DiscoverFeedItem, getMarketCourses, getMarketQuestionBanks } from '@/lib/api/discover';
import type { FoundContent } from '@/lib/api/library';
import { loadable } from '@/lib/api/loadable';
import type { QuestionBank } from '@/lib/api/question-banks';
import { studyApi } from '@/lib/api/study';
import { isOffered } from '@/lib/apps/open-app';
import { allMyBanks } from '@/lib/question-bank/my-banks';
import { holdsWords } from '@/lib/text';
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

type Own = { courses: Course[]; banks: QuestionBank[]; contents: FoundContent[] };
const NOTHING_OWN: Own = { courses: [], banks: [], contents: [] };

/** What the viewer has of it: by its title, and documents also by what they say. */
async function searchOwn({ type, keyword, viewer }: Asked, signal: AbortSignal): Promise<Own> {
  if (!viewer) return NOTHING_OWN;
  const wantsAll = type !== 'practice';
  const isNamed = ({ title }: { title: string }) => holdsWords(title, keyword);
  const [courses, banks, contents] = await Promise.all([
    wantsAll ? getCourses.orThrow({}) : [],
    allMyBanks({}, signal),
    wantsAll ? studyApi.findContents({ q: keyword }) : [],
  ]);
  const found = new Set(contents.map(({ id }) => id));
  return {
    courses: courses.filter(isNamed),
    // A generated quiz is a content with a bank.
    banks: banks.filter((bank) => isNamed(bank) && !found.has(bank.content_id ?? 0)),
    contents,
  };
}

type Asked = { type: string; keyword: string; viewer: number | null };
export type Hits = { own: Own; courses: Course[]; banks: QuestionBank[]; tools: MarketApp[] };

/** What the viewer has under a keyword, what is public, and the tools; "course" and "practice" narrow it down. */
export const searchMarket = loadable(
  'market search',
  async (asked: Asked, signal: AbortSignal): Promise<Hits> => {
    const { type, keyword, viewer } = asked;
    const wantsCourses = type !== 'practice';
    const [own, known, courses, { items: banks }, tools] = await Promise.all([
      // What is public is found without it.
      searchOwn(asked, signal).catch(() => NOTHING_OWN),
      // Without it the viewer's own stand among the rest.
      wantsCourses ? coursesOfViewer(viewer).catch(() => new Set<number>()) : new Set<number>(),
      wantsCourses ? getMarketCourses.orThrow({ limit: MOST, search: keyword }) : [],
      type === 'course' ? { items: [] } : getMarketQuestionBanks.orThrow({ limit: MOST, keyword }),
      type ? [] : getMarketApps.orThrow({ q: keyword }),
    ]);
    const ownBanks = new Set(own.banks.map(({ id }) => id));
    return {
      own,
      courses: courses.filter(({ id }) => !known.has(id)),
      banks: banks.filter(({ id }) => !ownBanks.has(id)),
      tools: tools.filter(isOffered),
    };
  },
);
