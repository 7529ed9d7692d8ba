import { call } from './call';
import { ifAny, list, record, text, workedOut } from './complete';
import { download } from './download';

export type Flashcard = {
  id: number;
  front: string;
  back: string;
  hint?: string | null;
  explanation?: string | null;
  tags?: string[] | null;
  group_id?: number | null;
  sort_order?: number;
};
export type FlashcardGroup = { id: number; title: string; card_count: number };
/** A deck. */
export type FlashcardSet = {
  content: { id?: number; title?: string };
  cards: Flashcard[];
  groups: FlashcardGroup[];
  total_count: number;
};

export type ClozeItem = {
  id: number;
  /** The sentence with its gaps; where it is missing, one of the next two stands in. */
  cloze_text?: string | null;
  original_text?: string | null;
  context?: string | null;
  /** In the order of the gaps. */
  answers: (string | number)[];
  hint?: string | null;
  explanation?: string | null;
};
export type ClozeSet = { content: { title?: string }; items: ClozeItem[] };

/** The bank, and its chapter, that practise a quiz. */
export type QuizRoutingMeta = { bank_id?: number | null; group_id?: number | null };

/** A card or a word to recite. */
export type PoolCard = {
  id: number;
  kind: 'flashcard' | 'word';
  flashcardId?: number;
  contentId?: number;
  groupId?: number | null;
  sourceTitle?: string | null;
  question?: string;
  answer?: string;
  word?: string;
  phonetic?: string | null;
  meaning?: string;
  example?: string | null;
};

/** The lesson from which the content is opened. */
type Lesson = { node_id?: number };

const groupOf = (cards: Flashcard[]) =>
  record<FlashcardGroup>({
    card_count: workedOut(({ id }) => cards.filter(({ group_id }) => group_id === id).length),
  });
const flashcardSet = record<FlashcardSet>({
  content: record({}),
  cards: list(),
  groups: (sent, { cards }) => list(groupOf(cards))(sent),
  total_count: workedOut(({ cards }) => cards.length),
});
const clozeSet = record<ClozeSet>({
  content: record({}),
  items: list(record<ClozeItem>({ answers: list() })),
});

type Pool = { errcode: number; cards: PoolCard[] | null };
const poolCard = record<PoolCard>({ question: text, answer: text, word: text, meaning: text });
const pool = record<Pool>({ cards: ifAny(list(poolCard)) });

export const studyItemApi = {
  getFlashcards: call('GET /study/contents/{content_id}/flashcards', { answer: flashcardSet })<
    FlashcardSet,
    Lesson
  >,
  getQuizQuestions: call('GET /study/contents/{content_id}/quiz')<unknown, Lesson>,
  getQuizRoutingMeta: call('GET /study/contents/{content_id}/quiz-routing')<QuizRoutingMeta, Lesson>,
  getClozeItems: call('GET /study/contents/{content_id}/cloze', { answer: clozeSet })<ClozeSet, Lesson>,
  /** Good only with `errcode` 0. */
  getRandomRecitePool: call('GET /study/random-recite-pool', { answer: pool })<Pool, { limit?: number }>,
};

/** A deck as "txt", "md", "json", "pdf" or "apkg". */
export const downloadDeck = download('GET /study/contents/{content_id}/export', 'flashcards.{format}')<{
  format: string;
}>;
