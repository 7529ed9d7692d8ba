import { sum } from '@/lib/sum';
import { saidFor } from '../chat/learnt/samples';
import { learnt } from '../likeness';
import { OTHER_QUESTIONS } from './other-questions';
import type { HelpArticle } from './records';
import { featuresOf, namesIn } from './wording';

/** What is less sure is no answer, and what is hardly likely not even close. */
const SURE = 0.7;
const CLOSE = 0.05;
const MOST_CLOSE = 3;
/** What no article tells of: also what an assistant is asked about anything but the app. */
const others = () => [
  ...Object.entries(OTHER_QUESTIONS).map(
    ([sort, questions]) => [sort, questions.trim().split(/\s+/)] as const,
  ),
  ...(['question', 'other', 'down', 'rejects'] as const).map((wish) => [wish, saidFor(wish)] as const),
];

type Judge = ReturnType<typeof learnt>;
let latest: { words: string; judge: Judge } | undefined;

const SENTENCE = /\n+|(?<=[。；])/;
/** What an article says tells as much of what it answers as the questions that are asked of it. */
const examplesOf = ({ title, summary, content, words }: HelpArticle) =>
  [...words, title, summary, ...content.split(SENTENCE)].filter(Boolean);

function judgeOf(articles: HelpArticle[]): Judge {
  const words = articles.map((article) => `${article.slug}: ${examplesOf(article)}`).join('\n');
  if (latest?.words !== words) {
    const examples = articles.map((article) => [article.slug, examplesOf(article)] as const);
    latest = { words, judge: learnt(new Map([...examples, ...others()]), featuresOf) };
  }
  return latest.judge;
}

/** The article that surely answers a question, and others that may. */
export function answering(articles: HelpArticle[], question: string) {
  // Letters that name nothing look like any others: "asdf".
  if (!/\p{Script=Han}/u.test(question) && !namesIn(question).size) return { close: [] };
  const likely = judgeOf(articles)(question).flatMap(({ sort, surety }) => {
    const article = articles.find(({ slug }) => slug === sort);
    return article ? { article, surety } : [];
  });
  if (1 - sum(likely.map(({ surety }) => surety)) >= SURE) return { close: [] };
  const isSure = (likely[0]?.surety ?? 0) >= SURE;
  const found = likely.filter(({ surety }) => surety >= CLOSE).map(({ article }) => article);
  return { article: isSure ? found[0] : undefined, close: found.slice(isSure ? 1 : 0, MOST_CLOSE) };
}

/** For somebody who is still typing: also those that only hold the letters. */
export function findArticles(articles: HelpArticle[], words: string) {
  const typed = words.trim().toLowerCase();
  if (!/[\p{L}\p{N}]/u.test(typed)) return [];
  const { article, close } = answering(articles, typed);
  const holding = articles.filter(({ title, summary, content, tags }) =>
    [title, summary, ...tags, content].some((text) => text.toLowerCase().includes(typed)),
  );
  return [...new Set([...(article ? [article] : []), ...close, ...holding])];
}

/** A title that names more only lists what its parts are about. */
const MOST_IN_TITLE = 3;
/** Words below a heading tell less of a part than the heading, and never alone. */
const BELOW = 0.2;

/** The part that names most of what was asked, beside what the title names; else the whole article. */
export function findAnswer({ title, content }: HelpArticle, question: string) {
  const inTitle = namesIn(title);
  const asked = [...namesIn(question)].filter((name) => inTitle.size > MOST_IN_TITLE || !inTitle.has(name));
  const parts = content.split(/\n(?=## )/).map((part) => {
    const [heading = ''] = /^## .+/.exec(part) ?? [];
    const [named, told] = [namesIn(heading), namesIn(part)];
    return { part, surety: (name: string) => (named.has(name) ? 1 : told.has(name) ? BELOW : 0) };
  });
  const [best, next] = parts
    .map(({ part, surety }) => ({ part, share: sum(asked.map(surety)) }))
    .sort((one, other) => other.share - one.share);
  return best && best.share >= 1 && best.share > (next?.share ?? 0) ? best.part.trim() : content;
}
