import type { QuestionOption } from '@/lib/api/question-banks';
import { stripHtml } from '@/lib/practice/question-text';
import { rightOptions } from '@/lib/practice/questions';
import { sum } from '@/lib/sum';
import { judgementOf } from '../paper/answers';
import { SURE } from './answers';
import type { Answer, Known } from './known';
import { looksFor } from './looks';
import { namingOf, partsIn } from './naming';
import { passagesOf } from './passages';
import { lettersIn, readQuestion } from './question';
import { rankedBy, suretyOf } from './ranking';

export type Question = { question: string; options: QuestionOption[]; answer: string; explanation: string };
/** What is known of the answer that came with a question: whoever typed it may have been mistaken. */
export type Reasons = {
  isDoubtful: boolean;
  why: string;
  /** What is said of an option beside that: in the same line, or below the same heading. */
  saidOf: (option: QuestionOption) => string | undefined;
};

export const cited = ({ sentence, title }: Answer) => `${sentence}（《${title}》）`;
const COMPARE = '你的资料里这样说，请和题目给的答案对照：';
const NOTHING_KNOWN =
  '题目没有附解析，你的资料里也没有讲到，这个答案对不对无从核对。把讲这个知识点的笔记放进资料库，再来问一次。';

/** So many letters at its beginning are those of a case, on which several are asked. */
const CASE = 20;
/** All that is known but the question itself, which tells nothing new in its bank or its paper, nor do others on its case. */
export function besides(question: string, known: Known[]) {
  const name = lettersIn(stripHtml(question)).slice(0, CASE);
  // What notes say has the name of its heading, too.
  return known
    .flatMap(passagesOf)
    .filter(({ names: [asked = '', ...over] }) => over.length || !asked.startsWith(name));
}

/** "一次记（）分" tells what is counted. */
const GAP = /(?:[_＿]{2,}|[（(]\s*[）)])\s*(\p{L}{1,2})/u;
/** The words of the right answer, and of the other options. */
function optionsOf(question: Question) {
  const typed = stripHtml(question.answer);
  const [, unit = ''] = (/^[\d.]+$/.test(typed) && GAP.exec(stripHtml(question.question))) || [];
  const labels = rightOptions(question);
  const wordsOf = (options: QuestionOption[]) => options.flatMap(({ text }) => text || []);
  return {
    right: labels.length ? wordsOf(labels) : [typed + unit],
    wrong: wordsOf(question.options.filter((one) => !labels.includes(one))),
  };
}

/** So much of an answer names it, and what is so likely explains it then, if it shares a word or so many letters with the question. */
const [NAMED, LIKELY, ON_IT] = [0.6, 0.3, 0.25];

/** Why an answer is right: as its explanation says, or else what the learner's own texts say of that. */
export function reasonsFor(question: Question, known: Known[]): Reasons {
  const { right, wrong } = optionsOf(question);
  const naming = right.some(judgementOf) ? () => 0 : namingOf([...right, ...wrong]);
  const passages = besides(question.question, known);
  const looks = looksFor(readQuestion(stripHtml(question.question)), passages).map((look, at) => {
    const { said: own = '', places = [] } = passages[at] ?? {};
    const said = partsIn(`${own}\n${places[1]}`);
    return {
      ...look,
      // What stands below "记3分" may only repeat the question, and explains it all the same.
      repeats: 0,
      answer: sum(right.map((option) => naming(option, said))) / right.length,
      other: Math.max(0, ...wrong.map((option) => naming(option, said))),
    };
  });
  const [best] = rankedBy(looks, passages);
  const { answer = 0, other = 0, above = 0, othersAbove = 0, lettersAbove = 0 } = best?.look ?? {};
  const isOnIt = above + othersAbove > 0 || lettersAbove > ON_IT;
  const isSaid = !!best && best.likely > LIKELY && answer >= Math.max(NAMED, other);
  const reason = best && isOnIt && (isSaid || suretyOf(best) >= SURE) ? best.passage : undefined;

  const beside = passages.filter(
    (one) => !one.isList && one.title === reason?.title && one.places[1] === reason.places[1],
  );
  // "光球层(黑子) 色球层(耀斑)"
  const clauses = (reason?.said ?? '').split(/[，。；\s]+(?![^（(]*[）)])/);
  const saidOf = ({ text }: QuestionOption) => {
    const clause = text && clauses.find((one) => one.length > text.length && one.includes(text));
    if (clause) return clause;
    const found = text ? beside.find(({ said }) => said.includes(text)) : undefined;
    return found === reason ? undefined : found?.said.replace(`${text}：`, '');
  };
  const told = stripHtml(question.explanation);
  // "故选B" below another answer
  const [, concluded = ''] = /[故应]选\s*([A-H])/.exec(told) ?? [];
  if (told) return { isDoubtful: !question.answer.includes(concluded), why: told, saidOf };
  if (!reason) return { isDoubtful: true, why: NOTHING_KNOWN, saidOf };
  const why = cited({ title: reason.title, sentence: reason.text });
  return { isDoubtful: !isSaid, why: isSaid ? why : `${COMPARE}\n\n${why}`, saidOf };
}
