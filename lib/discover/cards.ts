/*
 * Turns an item of the public feed into the card that a list shows. cardOf picks a builder by the
 * item's kind, and each builder fills the same shape with ready-made text, colours and, where
 * possible, a function that opens the page. Missing counts and descriptions are replaced or left
 * out here, so a list needn't know the kinds. The viewer's id serves only to mark what is their
 * own.
 */
import type { DiscoverFeedItem } from '@/lib/api/discover';
import { SITE_ORIGIN } from '@/lib/api/roots';
import { openPath, openWebPage } from '@/lib/navigation';
import { alert } from '@/lib/platform/dialog';
import { categoryNames } from '@/lib/question-bank/categories';
import { calendarDay, parseBackendTime } from '@/lib/time';

type Colors = { light: string; dark: string };
export type MarketCard = {
  badge: string;
  color: Colors;
  title: string;
  titleLines: number;
  meta: string;
  description: string;
  descriptionLines: number;
  /** Whoever made it, as far as that is told. */
  author?: { id?: number | null; name: string; avatar?: string | null };
  date?: string;
  /** Marks what is the viewer's own. */
  own?: string;
  /** Stands on a button beside what the viewer can go on with. */
  action?: string;
  /**
   * Left out where there is nowhere to go, as for a folder without a share token.
   */
  open?: () => void;
};
type Item = DiscoverFeedItem;

const BLUE = { light: '#6F8DFF', dark: '#5A6FD6' };
const TEAL = { light: '#8EBDD1', dark: '#4E7F8F' };
const LILAC = { light: '#B49FD9', dark: '#8E7AB8' };
const BROWN = { light: '#C4956A', dark: '#9E7754' };
const COURSE_BADGES: Record<string, string> = {
  video_companion: '视频伴学课',
  document_companion: '文档伴学课',
};

/**
 * Empty facts are dropped before joining, so no separator is left dangling: '共 12 节', '' and '物理'
 * give "共 12 节 · 物理".
 */
const joined = (...facts: (string | false | null | undefined)[]) => facts.filter(Boolean).join(' · ');
export const displayNameOneLine = (name: string | null | undefined) =>
  (name ?? '').replace(/\s+/g, ' ').trim();

function authorOf({ author_name, author_avatar, author_user_id }: Item, id?: number | null) {
  const name = displayNameOneLine(author_name);
  // The id told with the author wins over the owner's id that the caller hands in. With an id but
  // no name the author is called '用户'; with neither there is no author at all.
  const known = author_user_id ?? id;
  return name || known ? { id: known, name: name || '用户', avatar: author_avatar } : undefined;
}
const ownerOf = ({ user_id, creator_user_id }: Item) => user_id ?? creator_user_id;
/**
 * Without the check for a viewer, an item that names no owner would count as one's own for
 * somebody signed out, as undefined equals undefined.
 */
const isOwn = (item: Item, viewer: number | undefined) => viewer !== undefined && ownerOf(item) === viewer;

function course(item: Item, viewer?: number): MarketCard {
  const { id, category, viewer_fork_course_id: copy } = item;
  const learners = item.learner_count ?? 0;
  // A count of 0 also falls through to node_count, which ?? would not do: 0 units and 12 nodes
  // give "共 12 节".
  const lessons = item.lesson_unit_count || item.node_count;
  const own = isOwn(item, viewer);
  return {
    badge: COURSE_BADGES[item.course_type ?? ''] ?? '课程',
    color: BLUE,
    title: item.title,
    titleLines: 1,
    meta: joined(lessons ? `共 ${lessons} 节` : '', learners ? `${learners} 人学习` : '', category),
    description: item.description || `${category || '公开课程'} · ${learners} 人学习`,
    descriptionLines: 1,
    author: authorOf(item, ownerOf(item)),
    date: calendarDay(item.created_at),
    own: own ? '我的课程' : undefined,
    action: copy && !own ? '去学习' : undefined,
    // Whoever has a copy is taken to that copy, not to the published course.
    open: () => openPath('/course/[id]', { id: copy || id }),
  };
}

function bank(item: Item, viewer?: number): MarketCard {
  const { id } = item;
  const questions = item.question_count ?? 0;
  const subject = categoryNames(item);
  const own = isOwn(item, viewer);
  // Passed on to the page as it came, and also decides whether an author is shown: without a name
  // the card has none, even if the owner's id is known.
  const creatorNickname = item.author_name ?? '';
  return {
    badge: '题库',
    color: TEAL,
    title: item.title,
    titleLines: 1,
    meta: joined(questions ? `共 ${questions} 道题` : '', subject),
    description: item.description || `${subject || '题库'} · ${questions} 道题`,
    descriptionLines: 2,
    author: creatorNickname ? authorOf(item, ownerOf(item)) : undefined,
    own: own ? '我的题库' : undefined,
    action: own ? undefined : '去练习',
    open: () => openPath('/question-bank/[id]', { id, creatorNickname }),
  };
}

function flashcard(item: Item, viewer?: number): MarketCard {
  return {
    badge: '记忆卡',
    color: LILAC,
    title: item.title || '记忆卡',
    titleLines: 1,
    meta: item.item_count ? `共 ${item.item_count} 张` : '',
    description: item.description?.trim() || '公开分享的记忆卡',
    descriptionLines: 2,
    author: item.author_name ? authorOf(item, ownerOf(item)) : undefined,
    own: isOwn(item, viewer) ? '我的记忆卡' : undefined,
    open() {
      if (!item.share_token) return alert('提示', '暂无分享链接');
      // Empty when no site origin is set, which leads to the second message instead of a broken
      // address.
      const url = discoverFlashcardShareWebUrl(String(item.share_token));
      if (url) openWebPage({ url, name: '记忆卡' });
      else alert('提示', '无法打开记忆卡页面，请稍后再试');
    },
  };
}

/** The page of a shared deck, for those who don't have the app either. */
const discoverFlashcardShareWebUrl = (token: string) =>
  SITE_ORIGIN && `${SITE_ORIGIN}/studycontentdetail/flashcard-deck?share=${encodeURIComponent(token)}`;

function folder(item: Item): MarketCard {
  const { item_count: items, fork_count: forks, share_token: token } = item;
  return {
    badge: '知识库',
    color: LILAC,
    title: item.title || '知识库',
    titleLines: 2,
    meta: joined(items ? `${items} 个资料` : '', forks ? `${forks} 次领取` : ''),
    description: item.description?.trim() || '暂无介绍',
    descriptionLines: 2,
    author: displayNameOneLine(item.author_name) ? authorOf(item, ownerOf(item)) : undefined,
    date: calendarDay(item.created_at ?? item.sort_at),
    open: token ? () => openPath('/folder/shared/[token]', { token }) : undefined,
  };
}

/**
 * Takes no viewer, since the server itself says through channel_is_owner whether the channel is
 * theirs.
 */
function channel(item: Item): MarketCard {
  const { id, channel_episode_count: episodes, channel_item_count: entries } = item;
  return {
    badge: '频道',
    color: BROWN,
    title: item.title,
    titleLines: 2,
    meta: joined(
      formatChannelLastUpdate(item.channel_last_episode_at),
      episodes ? `共 ${episodes} 期` : '暂无更新',
      entries ? `${entries} 条内容` : '',
    ),
    description: item.description?.trim() || `${item.channel_subscriber_count ?? 0} 订阅`,
    descriptionLines: 2,
    own: item.channel_is_owner ? '我的' : undefined,
    open: () => openPath('/channel/[id]', { id }),
  };
}

const HOUR = 3600_000;
export function formatChannelLastUpdate(value: unknown) {
  const time = parseBackendTime(value);
  const hours = (Date.now() - time.getTime()) / HOUR;
  // Has to come first: NaN fails every comparison below and would end up in the branch that prints
  // a date.
  if (Number.isNaN(hours)) return '尚未更新';
  if (hours >= 0 && hours < 1) return '刚刚更新';
  if (hours >= 0 && hours < 24) return `${Math.floor(hours)} 小时前更新`;
  const days = Math.floor(hours / 24);
  // From 30 days on the date is shown without its year, "05-01" for 2026-05-01. A time in the
  // future gets there too, as its hours and days are negative.
  return days >= 0 && days < 30 ? `${days} 天前更新` : `更新于 ${calendarDay(value).slice(5)}`;
}

const KINDS: Record<string, (item: Item, viewer?: number) => MarketCard> = {
  course,
  bank,
  flashcard,
  folder,
  channel,
};

/** How something public stands in a list; nothing for a kind that the app doesn't know. */
export const cardOf = (item: Item, viewer: number | undefined) => KINDS[item.kind]?.(item, viewer) ?? null;
