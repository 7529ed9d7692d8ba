import { call } from './call';
import { list, record, workedOut } from './complete';
import type { StudySessionReport, StudySessionResult } from './study-records';

/** What is studied has been answered at least once. */
export type WordbookBook = {
  content_id: number;
  title: string;
  icon?: string | null;
  studied_distinct: number;
  word_count: number;
};
export type WordbookGroup = { id: number; title: string; studied_distinct: number; card_count: number };
/** A word, its meaning, how it sounds and a sentence with it. */
export type WordbookCard = {
  id: number;
  front: string;
  back: string;
  hint?: string | null;
  explanation?: string | null;
  /** Only with the word alone. */
  group_title?: string | null;
  studied_once?: boolean;
  content_title?: string | null;
};
type Cards = { cards: WordbookCard[] };

type Books = { books: WordbookBook[] };
type Groups = { groups: WordbookGroup[]; word_count: number; studied_distinct: number };
const cards = record<Cards>({ cards: list() });
const books = record<Books>({
  books: list(record<WordbookBook>({ studied_distinct: 0, word_count: 0 })),
});
const groups = record<Groups>({
  groups: list(record<WordbookGroup>({ studied_distinct: 0, card_count: 0 })),
  word_count: workedOut(({ groups }) => groups.reduce((sum, { card_count }) => sum + card_count, 0)),
  studied_distinct: workedOut(({ groups }) =>
    groups.reduce((sum, { studied_distinct }) => sum + studied_distinct, 0),
  ),
});

export const wordbookApi = {
  wordbookMarket: call('GET /study/wordbook/market')<unknown>,
  /** A book that is joined already stays so. */
  wordbookJoin: call('POST /study/wordbook/{content_id}/join')<unknown>,
  wordbookMine: call('GET /study/wordbook/mine', { answer: books })<Books>,
  wordbookGroups: call('GET /study/wordbook/{content_id}/groups', { answer: groups })<Groups>,
  wordbookToday: call('GET /study/wordbook/{content_id}/today', { answer: cards })<Cards, { n?: number }>,
  wordbookDictate: call('GET /study/wordbook/{content_id}/dictate', { answer: cards })<Cards, { n?: number }>,
  wordbookWords: call('GET /study/wordbook/{content_id}/words', { answer: cards })<
    Cards,
    { limit?: number; offset?: number; group_id?: number }
  >,
  wordbookWordDetail: call('GET /study/wordbook/word/{card_id}')<{ card: WordbookCard }>,
  wordbookWordTts: call('GET /study/wordbook/word/{card_id}/tts')<unknown>,
  wordbookReviewSubmit: call('POST /study/wordbook/review/submit')<StudySessionResult, StudySessionReport>,
};
