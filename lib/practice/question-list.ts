import { getQuestionBankItems, type ItemFilter, type QuestionBankItem } from '@/lib/api/question-banks';
import type { RoundItems } from './round';

const PAGE = 200;

/** The questions from one place up to another, of as many as there are. */
type Page = Exam & { from: number; to: number; items: QuestionBankItem[]; total: number };
/** What a paper says of the exam that it is. */
type Exam = { examSeconds?: number; hidesVerdicts?: boolean; points?: number[]; passMark?: number };

/** What is practised, in its order; of a long list only as much is read as the learner comes near. */
export type QuestionList = {
  /** The page that has this place; it is asked for once. */
  pageAt: (place: number) => Promise<Page>;
  /** Where a question stands; the page of the `likely` place is looked at first. */
  placeOf: (id: number, likely: number) => Promise<number | undefined>;
};

function listOf(size: number, read: (from: number) => Promise<Omit<Page, 'from' | 'to'>>): QuestionList {
  const pages = new Map<number, Promise<Page>>();

  async function readPage(from: number) {
    try {
      return { from, to: from + size, ...(await read(from)) };
    } catch (error) {
      pages.delete(from);
      throw error;
    }
  }
  function pageAt(place: number) {
    const from = Math.floor(place / size) * size || 0;
    const page = pages.get(from) ?? readPage(from);
    pages.set(from, page);
    return page;
  }
  async function findOnPage(id: number, place: number) {
    const { from, items } = await pageAt(place);
    const found = items.findIndex((item) => item.id === id);
    return found < 0 ? undefined : from + found;
  }
  async function placeOf(id: number, likely: number) {
    const found = await findOnPage(id, likely);
    if (found !== undefined) return found;
    const { total } = await pageAt(0);
    for (let from = 0; from < total; from += size) {
      const found = await findOnPage(id, from);
      if (found !== undefined) return found;
    }
  }
  return { pageAt, placeOf };
}

/** A bank, or a part of it. */
export const bankList = (bank_id: number, part: ItemFilter) =>
  listOf(PAGE, (offset) => getQuestionBankItems.orThrow({ bank_id, ...part, offset, limit: PAGE }));

/** Questions that come all at once. */
export const wholeList = (load: () => Promise<Exam & { items: QuestionBankItem[] }>) =>
  listOf(Number.POSITIVE_INFINITY, async () => {
    const whole = await load();
    return { ...whole, total: whole.items.length };
  });

/** Puts a page into its place. What it should hold and doesn't is gone from the bank. */
export const withPage = (before: RoundItems, { from, to, items }: Page): RoundItems =>
  before.map((item, place) => (place >= from && place < to ? (items[place - from] ?? null) : item));
