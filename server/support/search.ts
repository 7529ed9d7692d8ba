import type { HelpArticle } from './records';
import { wordingOf } from './wording';

/** What speaks of less of a question is about something else. */
const ENOUGH = 0.55;
const LEAST = 0.3;
/** What doesn't speak of what somebody wants to do is close at most. */
const BESIDE = 0.5;
const NEARLY_ALL = 0.9;
const MOST_CLOSE = 3;
/** How surely an article is about what it mentions. */
const IN_TEXT = 0.7;

/** How much of a word that nobody foresaw stands in a text: "选难度" may well be told of there. */
function partIn(text: string, word: string) {
  const pairs = Array.from({ length: word.length - 1 }, (_, place) => word.slice(place, place + 2));
  return pairs.filter((pair) => text.includes(pair)).length / (pairs.length || 1);
}

const namesIn = (text: string) => new Set(wordingOf(text).map(({ stands }) => stands));

/** The articles that answer some of a question, the best first. Each says in its `words` what is asked of it. */
function ranked(articles: HelpArticle[], question: string) {
  const asked = wordingOf(question);
  const names = new Set(asked.map(({ stands }) => stands));
  const whole = asked.reduce((sum, { weight }) => sum + weight, 0);
  const shareOf = (told: Set<string>, text = '') =>
    asked.reduce((sum, { word, stands, weight }) => {
      const surety = told.has(stands) ? 1 : IN_TEXT * partIn(text, word);
      return sum + surety * weight;
    }, 0) / (whole || 1);
  return articles
    .map((article) => {
      // Only what is asked for as a whole counts: "加入课程" says nothing of "加入小组".
      const meant = article.words
        .map(namesIn)
        .filter((words) => words.size && [...words].every((word) => names.has(word)));
      const told = new Set(meant.flatMap((words) => [...words]));
      const closest = Math.max(0, ...meant.map((words) => shareOf(words)));
      const isDone = asked.every(({ stands, isDeed }) => !isDeed || told.has(stands));
      const share = told.size ? shareOf(told, article.content.toLowerCase()) : 0;
      return { article, share: isDone ? share : Math.min(share, BESIDE), closest };
    })
    .filter(({ share }) => share > 0)
    .sort((one, other) => other.share - one.share || other.closest - one.closest);
}

/** For somebody who is still typing: also those that only hold the letters. */
export function findArticles(articles: HelpArticle[], words: string) {
  const typed = words.trim().toLowerCase();
  if (!typed) return [];
  const found = ranked(articles, words)
    .filter(({ share }) => share >= LEAST)
    .map(({ article }) => article);
  const holding = articles.filter(({ title, summary, content, tags }) =>
    [title, summary, ...tags, content].some((text) => text.toLowerCase().includes(typed)),
  );
  return [...new Set([...found, ...holding])];
}

/** The article that answers a question, else a few that may. */
export function answering(articles: HelpArticle[], question: string) {
  const found = ranked(articles, question);
  const [best, next] = found;
  const isSure =
    best &&
    best.share >= ENOUGH &&
    (best.share > NEARLY_ALL || best.share > (next?.share ?? 0) || best.closest > (next?.closest ?? 0));
  if (isSure) return { article: best.article, isWhole: best.share > NEARLY_ALL, close: [] };
  const close = found.filter(({ share }) => share >= LEAST).slice(0, MOST_CLOSE);
  return { close: close.map(({ article }) => article) };
}

/** What the title names as well tells little of where in an article something stands. */
const IN_TITLE = 0.3;
/** "上传失败" stands for 失败 as "生成失败" does, but the very word is surer. */
const BY_OTHER_NAME = 0.9;

/** The section whose heading names at least half of what was asked; where none does, the whole article. */
export function findAnswer({ title, content }: HelpArticle, question: string) {
  const inTitle = namesIn(title);
  const asked = wordingOf(question).map(({ word, stands, weight }) => ({
    word,
    stands,
    weight: inTitle.has(stands) ? IN_TITLE * weight : weight,
  }));
  const sections = content.split(/\n(?=## )/).filter((section) => section.startsWith('## '));
  const [best, next] = sections
    .map((section) => {
      const heading = section.slice(0, section.indexOf('\n'));
      const named = namesIn(heading);
      const shares = asked.map(({ word, stands, weight }) =>
        named.has(stands) ? weight * (heading.includes(word) ? 1 : BY_OTHER_NAME) : 0,
      );
      const share = shares.reduce((sum, one) => sum + one, 0);
      return { section, share };
    })
    .sort((one, other) => other.share - one.share);
  const half = asked.reduce((sum, { weight }) => sum + weight, 0) / 2;
  return best && best.share >= half && best.share > (next?.share ?? 0) ? best.section.trim() : content;
}
