import type { IconName } from '@/lib/theme/icon-name';
import { starredFlashcards, starredInDeck, unknownFlashcards, unknownInDeck } from './marked-cards';

type Nothing = { icon: IconName; title: string; description?: string };
/** What cards are gathered by for a review, and how its screens word it. */
export type CardMark = {
  marks: typeof starredFlashcards;
  /** The cards of one deck that bear it. */
  inDeck: typeof starredInDeck;
  page: '/anki/favorites' | '/anki/unknown';
  hubTitle: string;
  deckTitle: string;
  /** How many cards, how many decks, and a figure that nobody counts. */
  captions: [string, string, string];
  advice: (title: string, count: number) => string;
  openFullest: string;
  reviewIcon: IconName;
  none: Nothing;
  noneInDeck: Nothing;
};

export const CARD_MARKS = {
  favorite: {
    marks: starredFlashcards,
    inDeck: starredInDeck,
    page: '/anki/favorites',
    hubTitle: '收藏闪卡',
    deckTitle: '收藏闪卡',
    captions: ['总收藏', '有收藏套数', '复习'],
    advice: (title, count) => `建议优先复习「${title}」，该内容共 ${count} 张收藏。`,
    openFullest: '打开收藏最多的内容',
    reviewIcon: 'albums-outline',
    none: {
      icon: 'bookmark-outline',
      title: '暂无收藏的闪卡',
      description: '学习闪卡时点击收藏按钮即可添加',
    },
    noneInDeck: { icon: 'bookmark-outline', title: '该内容下暂无收藏闪卡' },
  },
  unknown: {
    marks: unknownFlashcards,
    inDeck: unknownInDeck,
    page: '/anki/unknown',
    hubTitle: '不懂闪卡',
    deckTitle: '不懂卡片',
    captions: ['总不懂', '有标记套数', '顽固'],
    advice: (title, count) => `建议优先复习「${title}」，该内容共 ${count} 张不懂卡片。`,
    openFullest: '打开不懂最多的内容',
    reviewIcon: 'refresh-outline',
    none: {
      icon: 'checkmark-done-circle-outline',
      title: '没有不懂的卡片',
      description: '继续加油学习吧！',
    },
    noneInDeck: { icon: 'albums-outline', title: '该内容下暂无不懂卡片' },
  },
} satisfies Record<string, CardMark>;
