/*
 * Fetches the help centre's home page, category pages, articles, search results and assistant.
 * Nested answers pass through the readings `category`, `home` and `categoryPage`, which are built
 * from one another and handed to `call`. `orElse` gets a name and a fallback for each read, and
 * `pick` names the one field that callers want from an answer.
 */
import { assistantAt, type HelpAssistantAgent } from './assistant';
import { call, orElse, pick } from './call';
import { ifAny, list, type Reading, record, workedOut } from './complete';

export type HelpCategoryNode = {
  id: number;
  slug: string;
  name: string;
  icon?: string | null;
  description?: string | null;
  article_count: number;
  /** None for a leaf. */
  children: HelpCategoryNode[];
};
export type HelpArticleSummary = {
  id: number;
  slug: string;
  icon?: string | null;
  title: string;
  summary?: string | null;
  is_featured?: boolean;
  view_count?: number;
  updated_at?: string | null;
};
/** `content` is Markdown. */
export type HelpArticle = HelpArticleSummary & {
  content: string;
  category_name?: string;
  category_icon?: string | null;
  tags?: string[] | null;
};
export type HelpHome = {
  categories: HelpCategoryNode[];
  /** Only the topmost, with those inside them. */
  categories_tree: HelpCategoryNode[];
  featured_articles: HelpArticleSummary[];
};
export type CategoryPage = {
  category: HelpCategoryNode | null;
  subcategories: HelpCategoryNode[];
  articles: HelpArticleSummary[];
  total: number;
};

const category: Reading<HelpCategoryNode> = record<HelpCategoryNode>({
  article_count: 0,
  // The function puts off the use of `category` until an answer is read. `list(category)` written
  // here directly would touch the constant while it is still being set and throw. As each child
  // goes through the same reading, a tree may be of any depth.
  children: (sent) => list(category)(sent),
});
const home = record<HelpHome>({
  categories: list(category),
  categories_tree: list(category),
  featured_articles: list(),
});
/**
 * `total` builds on the `articles` of the same answer, so three articles work out as 3.
 */
const categoryPage = record<CategoryPage>({
  category: ifAny(category),
  subcategories: list(category),
  articles: list(),
  total: workedOut(({ articles }) => articles.length),
});

/**
 * Fallbacks have the shape of a real answer, so a page can draw an empty list or test for null
 * without a case of its own.
 */
export const helpApi = {
  getHome: orElse(
    'helpApi.getHome',
    { categories: [], categories_tree: [], featured_articles: [] },
    call('GET /help/home', { answer: home })<HelpHome>,
  ),
  getCategoryArticles: orElse(
    'helpApi.getCategoryArticles',
    { category: null, subcategories: [], articles: [], total: 0 },
    call('GET /help/categories/{slug}', {
      answer: categoryPage,
      defaults: { page: 1, page_size: 20 },
      within: { page_size: [1, 50] },
    })<CategoryPage, { page?: number; page_size?: number }>,
  ),
  getArticle: orElse('helpApi.getArticle', null, call('GET /help/articles/{slug}')<HelpArticle>),
  search: orElse(
    'helpApi.search',
    [],
    pick('articles', [], call('GET /help/search')<{ articles: HelpArticleSummary[] }, { q: string }>),
  ),
  getAssistantAgent: orElse(
    'helpApi.getAssistantAgent',
    null,
    pick('agent', null, call('GET /help/assistant/agent')<{ agent: HelpAssistantAgent | null }>),
  ),
  chatStream: assistantAt('POST /help/assistant/chat/stream'),
};
