import { loadable } from '@/lib/api/loadable';
import { type PoolCard, studyItemApi } from '@/lib/api/study-items';
import { logger } from '@/lib/logger';
import { shuffled } from '@/lib/shuffled';

const MOST = 80;

/** A card to be asked about. Those that come with the app are nobody's, and are reported to nobody. */
export type ReviewCard = Pick<PoolCard, 'kind' | 'flashcardId' | 'contentId'> & {
  id: number | string;
  sourceTitle?: string | null;
  /** A question with its answer, or a word with its meaning. */
  front: string;
  back: string;
  phonetic?: string | null;
  example?: string | null;
};

const question = (id: string, front: string, back: string): ReviewCard => ({
  kind: 'flashcard',
  id,
  front,
  back,
  sourceTitle: '学习方法',
});
const word = (id: string, front: string, phonetic: string, back: string, example?: string): ReviewCard => ({
  kind: 'word',
  id,
  front,
  phonetic,
  back,
  example,
  sourceTitle: '四级词汇',
});
/** What there is without a connection. */
const SAMPLES = [
  question('fc-1', '为什么隔天复习比当天多看一遍有效？', '要费力想起来的内容记得更牢。'),
  question('fc-2', '什么是主动回忆？', '合上书，先自己说出答案，再核对。'),
  word('wd-1', 'retain', '/rɪˈteɪn/', 'v. 保持；记住', 'Sleep helps you retain what you learn.'),
  word('wd-2', 'recall', '/rɪˈkɔːl/', 'v. 回想；召回', 'Try to recall the word before you look.'),
  question('fc-3', '错题本应该记什么？', '错误原因、判断线索，和下次的第一步。'),
  word('wd-3', 'review', '/rɪˈvjuː/', 'v. 复习；审查'),
];

/** Nothing for a card that says nothing. */
export function mapPoolItemToReviewCard(item: PoolCard): ReviewCard[] {
  const { kind, id, flashcardId, contentId, sourceTitle, phonetic, example } = item;
  const place = { id, flashcardId, contentId, sourceTitle };
  const { question = '', answer = '', word = '', meaning = '' } = item;
  if (kind === 'flashcard')
    return question.trim() || answer.trim() ? [{ ...place, kind, front: question, back: answer }] : [];
  return word.trim() ? [{ ...place, kind: 'word', front: word, back: meaning, phonetic, example }] : [];
}

/** What the learner has studied lately, in another order each time; samples where that can't be had. */
export const reviewDeck = loadable('cards to recite', async (_: object): Promise<ReviewCard[]> => {
  try {
    const answer = await studyItemApi.getRandomRecitePool({ limit: MOST });
    if (answer.errcode === 0 && Array.isArray(answer.cards))
      return shuffled(answer.cards.flatMap(mapPoolItemToReviewCard));
    logger.warn('random-recite: bad pool response', answer);
    return [];
  } catch (error) {
    logger.warn('random-recite: fetch pool failed', error);
    return shuffled(SAMPLES);
  }
});

export const countByKind = (deck: ReviewCard[]) => {
  const flashcards = deck.filter(({ kind }) => kind === 'flashcard').length;
  return { flashcards, words: deck.length - flashcards };
};
