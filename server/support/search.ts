import { inquiry, type Telling } from '../inquiry';
import type { HelpArticle } from './records';

/** Small words of everyday talk, which are parts of names elsewhere: "动能", "要约". */
const SMALL = /[能有会要做弄到给不没]/g;

/** How surely each place tells what an article is about. */
const TITLE = 0.8;
const SUMMARY = 0.6;
const TEXT = 0.3;
/** What speaks of less of a question is about something else. */
const LEAST = 0.3;
/** What speaks of so much of it, and of more than all others, answers it. */
const ENOUGH = 0.4;
const AHEAD = 0.03;

const wordsFor = ({ tags, words }: HelpArticle) => [...new Set([...tags, ...words])];

/** The articles that speak of what was asked, the best first. */
function ranked(articles: HelpArticle[], question: string) {
  const asked = inquiry(question, SMALL);
  const found = articles.flatMap(wordsFor).filter(asked.names);
  /** A word that many articles share tells little of each. */
  const telling = (word: string): Telling => [word, found.filter((one) => one === word).length ** -0.3];
  return articles
    .map((article) => {
      const { title, summary, content } = article;
      const texts: Telling[] = [
        [title, TITLE],
        [summary, SUMMARY],
        [content, TEXT],
      ];
      return { article, share: asked.shareIn(texts, wordsFor(article).filter(asked.names).map(telling)) };
    })
    .filter(({ share }) => share >= LEAST)
    .sort((one, other) => other.share - one.share);
}

export const findArticles = (articles: HelpArticle[], words: string) =>
  ranked(articles, words).map(({ article }) => article);

/** The article that answers a question, else a few that may. */
export function answering(articles: HelpArticle[], question: string) {
  const found = ranked(articles, question).slice(0, 3);
  const [best, next] = found;
  const isSure = best && best.share >= ENOUGH && best.share - (next?.share ?? 0) > AHEAD;
  return isSure ? { article: best.article, close: [] } : { close: found.map(({ article }) => article) };
}

/** The section that speaks most of what was asked; when that is the introduction, the whole article. */
export function findAnswer({ content }: HelpArticle, question: string) {
  const asked = inquiry(question, SMALL);
  const best = content
    .split(/\n(?=## )/)
    .map((section) => ({ section, share: asked.shareIn([[section, 1]]) }))
    .reduce((best, one) => (one.share > best.share ? one : best));
  return best.section.startsWith('## ') ? best.section.trim() : content;
}
