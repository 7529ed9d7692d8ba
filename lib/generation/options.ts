import {
  estimateDefaultSlideCountFromChars,
  SLIDE_PAGE_COUNT_MAX,
  SLIDE_PAGE_COUNT_MIN,
} from '@/lib/slides/looks';

/** What the learner chose for one generation; what doesn't belong to its kind is left out. */
export type GenerateOptions = {
  actionKey: string;
  page_start?: number;
  page_end?: number;
  card_type: string;
  /** As typed, and empty for the usual name. */
  title: string;
  /** Null is the server's own choice, for whoever has taken that. */
  llm?: { provider: string; model_id: string } | null;
  slide_count?: number;
  slide_theme?: string;
  style_hint?: string | null;
  freestyle?: boolean;
};

export type PageRange = { start?: number; end?: number };

/** A page as typed: nothing in an empty field, and NaN for what is no number. */
export const pageOf = (typed: string) => (typed.trim() ? Number.parseInt(typed, 10) : undefined);

const isBad = (page: number | undefined) => page !== undefined && !(page >= 1);

/** Why a range can't be taken. `pageCount` is 0 where it isn't known. */
export function refusalOf({ start, end }: PageRange, pageCount: number) {
  if (isBad(start)) return '起始页码须为正整数';
  if (isBad(end)) return '结束页码须为正整数';
  if (start && end && start > end) return '起始页码不能大于结束页码';
  if (pageCount && end && end > pageCount) return `结束页码不能超过总页数 ${pageCount}`;
  return null;
}

/** The pages that a title names: "（第 5–12 页）". */
export function pagesInTitle({ page_start, page_end }: Pick<GenerateOptions, 'page_start' | 'page_end'>) {
  if (page_start && page_end) return `（第 ${page_start}–${page_end} 页）`;
  if (page_start) return `（第 ${page_start} 页起）`;
  return page_end ? `（至第 ${page_end} 页）` : '';
}

const MOST_PREVIEWED = 60;

/** The pages of the range that can be looked at before anything is made of them. */
export function previewOf({ start, end }: PageRange, pageImages: string[]) {
  if (!start || !(start >= 1)) return { caption: '页面预览', pages: [] };
  const last = end && end >= start ? end : start;
  const all = pageImages.slice(start - 1, last).map((uri, place) => ({ uri, pageNum: start + place }));
  const cut = all.length > MOST_PREVIEWED ? `，仅显示前 ${MOST_PREVIEWED} 页` : '';
  const range = last === end ? `${start}–${end}` : start;
  return { caption: `页面预览（第 ${range} 页${cut}）`, pages: all.slice(0, MOST_PREVIEWED) };
}

const CHARACTERS_A_PAGE = 750;

/** About how much text the slides are made from. */
export function charactersOf({ start, end }: PageRange, nodeTextCharCount = 0) {
  if (nodeTextCharCount > 0) return nodeTextCharCount;
  if (start && end && end >= start) return (end - start + 1) * CHARACTERS_A_PAGE;
  return start ? 800 : 2800;
}

export const slideCountWithin = (count: number) =>
  Math.min(Math.max(count, SLIDE_PAGE_COUNT_MIN), SLIDE_PAGE_COUNT_MAX);
export const slideCountFor = (characters: number) =>
  slideCountWithin(estimateDefaultSlideCountFromChars(characters));
