import type { HelpArticle } from './records';

/** Words that questions are made of, whatever they ask about. */
const ASKING =
  /请问|怎么样|怎么|怎样|如何|什么|为什么|哪里|哪些|可以|能不能|能否|是否|有没有|一下|我想|想要|的|了|吗|呢|吧|我|你/g;

/** Chinese has no blanks between words: pairs of characters stand in for them. */
function termsOf(text: string) {
  const words = text
    .toLowerCase()
    .replace(ASKING, ' ')
    .match(/[a-z\d]+|[\u4e00-\u9fff]+/g);
  const terms = (words ?? []).flatMap((word) =>
    /[a-z\d]/.test(word) || word.length < 3
      ? [word]
      : Array.from({ length: word.length - 1 }, (_, place) => word.slice(place, place + 2)),
  );
  const telling = terms.filter(({ length }) => length > 1);
  return [...new Set(telling.length ? telling : terms)];
}

/** How much of what was asked a text speaks of, from 0 to 1. */
function share(terms: string[], text: string) {
  const words = text.toLowerCase();
  return terms.length ? terms.filter((term) => words.includes(term)).length / terms.length : 0;
}

/** The articles that speak of what was asked, the best first: a title counts more than the text. */
export function findArticles(articles: HelpArticle[], question: string) {
  const terms = termsOf(question);
  return articles
    .map((article) => {
      const { title, summary, tags, content } = article;
      const whole = share(terms, [title, summary, ...tags, content].join(' '));
      return { article, whole, rank: whole + share(terms, title) };
    })
    .filter(({ whole }) => whole >= 0.4)
    .sort((one, other) => other.rank - one.rank)
    .map(({ article }) => article);
}

/** The section that speaks most of what was asked; when that is the introduction, the whole article. */
export function findAnswer({ content }: HelpArticle, question: string) {
  const terms = termsOf(question);
  const best = content
    .split(/\n(?=## )/)
    .reduce((best, section) => (share(terms, section) > share(terms, best) ? section : best));
  return best.startsWith('## ') ? best.trim() : content;
}
