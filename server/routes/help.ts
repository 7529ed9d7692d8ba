import type { HelpAssistantAgent } from '@/lib/api/assistant';
import type {
  HelpArticle as ArticleItem,
  CategoryPage,
  HelpArticleSummary,
  HelpCategoryNode,
  HelpHome,
} from '@/lib/api/help';
import type { NewsArticle } from '@/lib/api/news';
import type { Context } from '../context';
import { ifPossible } from '../patience';
import { gone } from '../refusal';
import { EventAnswer } from '../route';
import { type Shown, without } from '../shown';
import { assistant, converse, helpManner } from '../support/assistant';
import type { HelpArticle } from '../support/records';
import { findArticles } from '../support/search';

export function helpRoutes({ route, store: { helpCategories, helpArticles, news } }: Context) {
  const summaryOf = (article: HelpArticle): Shown<HelpArticleSummary> =>
    without(article, 'content', 'tags', 'words', 'category_id');

  /** Each category with those inside it, and the number of articles in all of them. */
  function treeUnder(parent_id: number | null, counts = helpArticles.countBy('category_id', {})): Node[] {
    return helpCategories.where({ parent_id }).map((category) => {
      const children = treeUnder(category.id, counts);
      const inside = children.reduce((sum, child) => sum + child.article_count, 0);
      const article_count = (counts.get(category.id) ?? 0) + inside;
      return { ...without(category, 'parent_id'), article_count, children };
    });
  }
  const flat = (nodes: Node[]): Node[] => nodes.flatMap((node) => [node, ...flat(node.children)]);

  route.open('GET /help/home')<HelpHome>(() => {
    const categories_tree = treeUnder(null);
    return {
      categories: flat(categories_tree),
      categories_tree,
      featured_articles: helpArticles.where({ is_featured: true }).map(summaryOf),
    };
  });

  route.open('GET /help/categories/{slug}')<CategoryPage>(({ params, query }) => {
    const category = flat(treeUnder(null)).find(({ slug }) => slug === params.slug) ?? gone('分类不存在');
    const inside = { category_id: category.id };
    return {
      category,
      subcategories: category.children,
      articles: helpArticles.where(inside, query.slice(20, 50)).map(summaryOf),
      total: helpArticles.count(inside),
    };
  });

  route.open('GET /help/articles/{slug}')<ArticleItem>(({ params }) => {
    const found = helpArticles.first({ slug: params.slug }) ?? gone('文章不存在或已下架');
    const { category_id, words: _, ...article } = found;
    const category = helpCategories.get(category_id);
    const view_count = article.view_count + 1;
    ifPossible(() => helpArticles.change(article.id, { view_count }));
    return { ...article, view_count, category_name: category?.name, category_icon: category?.icon };
  });

  route.open('GET /news/{news_id}')<NewsArticle>(({ params }) => {
    const article = news.get(params.news_id) ?? gone('资讯不存在');
    const read_count = article.read_count + 1;
    ifPossible(() => news.change(article.id, { read_count }));
    return { ...article, read_count };
  });

  route.open('GET /help/search')<{ articles: HelpArticleSummary[] }>(({ query }) => ({
    articles: findArticles(helpArticles.where({}), query.text('q') ?? '').map(summaryOf),
  }));

  route.open('GET /help/assistant/agent')<{ agent: HelpAssistantAgent }>(() => ({ agent: assistant }));
  route.open('POST /help/assistant/chat/stream')<EventAnswer>(
    ({ body }) => new EventAnswer(converse(helpArticles.where({}), body, helpManner)),
  );
}

type Node = Shown<HelpCategoryNode> & { article_count: number; children: Node[] };
