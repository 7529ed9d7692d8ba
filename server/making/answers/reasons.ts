import type { QuestionOption } from '@/lib/api/question-banks';
import { stripHtml } from '@/lib/practice/question-text';
import { rightOptions } from '@/lib/practice/questions';
import { sum } from '@/lib/sum';
import type { Seen } from '../../learnt/weights';
import { judgementOf } from '../paper/answers';
import { isOfAnother, SURE } from './answers';
import type { Answer, Known } from './known';
import { looksFor } from './looks';
import { alike, isWithinBounds, namingOf, partsIn } from './naming';
import { type Passage, passagesOf } from './passages';
import { lettersIn, readQuestion, standsAlone, TELLING, termsIn } from './question';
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
    .filter(
      ({ isToDo, names: [asked = '', ...over] }) => !isToDo && (over.length || !asked.startsWith(name)),
    );
}

/** "一次记（）分" tells what is counted, and "不超过（）%" how. */
const GAP = /(?:[_＿]{2,}|[（(]\s*[）)])\s*(%|\p{L}{1,2})?/gu;
const DATE = /(\d{4})年(\d{1,2})月(\d{1,2})日/g;
/** How long after the dates of a case another is, as rules have it: "2025年3月1日" is "3年" after "2022年3月1日". */
function spansIn(asked: string, option: string) {
  const datesIn = (text: string) => Array.from(text.matchAll(DATE), (one) => one.slice(1).map(Number));
  return datesIn(option).flatMap(([toYear = 0, toMonth = 0, toDay]) =>
    datesIn(asked).flatMap(([year = 0, month = 0, day]) => {
      const months = 12 * (toYear - year) + toMonth - month;
      if (day !== toDay || months <= 0) return [];
      return months % 12 ? `${months}个月` : `${months / 12}年`;
    }),
  );
}

/** The words of the right answer, one for each gap, and of the other options. */
function optionsOf(question: Question) {
  const [asked, typed] = [stripHtml(question.question), stripHtml(question.answer)];
  const units = Array.from(asked.matchAll(GAP), ([, unit = '']) => unit);
  const meaning = (text: string, unit = '') =>
    spansIn(asked, text)[0] ?? (/^(?:[\d.]+|[一二两三四五六七八九十]+)$/.test(text) ? text + unit : text);
  const wordsOf = (options: QuestionOption[]) =>
    options.flatMap(({ text }) => (text ? meaning(text, units[0]) : []));
  const labels = rightOptions(question);
  const each = typed.split(/\s*[;；]\s*/);
  return {
    right: labels.length
      ? wordsOf(labels)
      : (each.length === units.length ? each : [typed]).map((one, at) => meaning(one, units[at])),
    wrong: wordsOf(question.options.filter((one) => !labels.includes(one))),
  };
}

/** So much of an answer names it, and what is so likely explains it then, if it shares a word or so many letters with the question. */
const [NAMED, LIKELY, ON_IT] = [0.6, 0.3, 0.25];
/** "15日" stands in many rules, and is told only by what shares so many of the words. */
const OF_AMOUNT = 0.25;
/** Or it names that alone, and so many words of the question. */
const OF_IT = 0.3;

/** "色球层(耀斑)" tells of "耀斑" and "每次≤3个月" of "3个月", and "领证3个月内开工" only has it in it. */
function tellsOf(clause: string, option: string) {
  const said = clause.replace(/^[^\p{L}\p{N}]+|[^\p{L}\p{N}%‰℃°]+$/gu, '');
  const isAmount = /^\d/.test(option);
  const isEnd = said.endsWith(option) && !(isAmount && /\d$/.test(said.slice(0, -option.length)));
  return said.length > option.length && (isEnd || (!isAmount && said.startsWith(option)));
}
/** "光球层(黑子) 色球层(耀斑)" */
const clausesOf = (said: string) => said.split(/[，。；\s]+(?![^（(]*[）)])/);
const isToldIn = ({ said }: Passage, option: string) => clausesOf(said).some((one) => tellsOf(one, option));

/** The passage that explains an answer best, and whether it says that answer. */
function reasonIn(passages: Passage[], question: Question) {
  const asked = stripHtml(question.question);
  const told = reasonTo(asked, passages, question);
  // "甲向乙借款10万元，…，诉讼时效期间何时届满？" only asks in the end.
  const end = asked.replace(/^[^_＿]*(?:[，。；]|,(?!\d))(?=.*\S)/s, '');
  return told.isSaid || end === asked || !standsAlone(end) ? told : reasonTo(end, passages, question);
}
function reasonTo(
  asked: string,
  passages: Passage[],
  question: Question,
): { reason?: Passage; isSaid?: boolean } {
  const { right, wrong } = optionsOf(question);
  const naming = right.some(judgementOf) ? () => 0 : namingOf([...right, ...wrong]);
  const looks = looksFor(readQuestion(asked), passages).map((look, at): Seen => {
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
  // "投标文件" stands in many questions on other things.
  if (!best || (best.passage.isAnswer && !right.some((option) => isToldIn(best.passage, option)))) return {};
  const { answer = 0, other = 0, above = 0, othersAbove = 0, lettersAbove = 0 } = best.look;
  const least = right.every((option) => /^[\d一二三四五六七八九十]/.test(option)) ? OF_AMOUNT : 0;
  const isOnIt = above + othersAbove > least || lettersAbove > ON_IT;
  if (isOnIt && best.likely > LIKELY && answer >= Math.max(NAMED, other))
    return { reason: best.passage, isSaid: true };
  // "中止：…时效期间届满" is more like the question, and "普通3年" tells of its answer, as "8周岁以上" does of "10岁的小红".
  const telling = passages.flatMap(({ isList, isAnswer, said }, at) => {
    const { answer = 0, other = 0, above = 0 } = looks[at] ?? {};
    const isTold = answer > Math.max(NAMED, other) || right.some((option) => isWithinBounds(option, said));
    return isTold && !isList && !isAnswer && above > OF_IT ? at : [];
  });
  const [told] = rankedBy(
    telling.map((at) => looks[at] ?? {}),
    telling.flatMap((at) => passages[at] ?? []),
  );
  const isSure = suretyOf(best) >= SURE && !isOfAnother(best.passage, termsIn(asked), asked, passages);
  return { reason: told?.passage ?? (isOnIt && isSure ? best.passage : undefined) };
}

const CLAUSE = /[，。；;/]+(?![^（(]*[）)])/;
/** How much a clause that has an option in it tells of what is asked, and where: "开元盛世——唐玄宗". */
function speaksFor({ text }: QuestionOption, asked: string, passages: Passage[]) {
  const terms = termsIn(asked).filter(({ weight }) => weight >= TELLING);
  const option = alike(text ?? '');
  let most: { passage?: Passage; worth: number } = { worth: 0 };
  for (const passage of option.length > 1 ? passages : [])
    for (const clause of passage.said.split(CLAUSE).map(alike)) {
      if (!clause.includes(option)) continue;
      const worth = sum(terms.map(({ word, weight }) => (clause.includes(word) ? weight : 0)));
      if (worth > most.worth) most = { passage, worth };
    }
  return most;
}
/** What notes say for another option, where that tells more of the question than what they say for the one that is given. */
function rivalOf(question: Question, passages: Passage[]) {
  const asked = stripHtml(question.question);
  const right = rightOptions(question);
  if (right.length !== 1 || /不|错误|除/.test(asked)) return;
  const own = Math.max(...right.map((option) => speaksFor(option, asked, passages).worth));
  const [rival] = question.options
    .filter((option) => !right.includes(option))
    .map((option) => speaksFor(option, asked, passages))
    .sort((one, other) => other.worth - one.worth);
  return rival && rival.worth > own ? rival.passage : undefined;
}

/** Why an answer is right: as its explanation says, or else what the learner's own texts say of that. */
export function reasonsFor(question: Question, known: Known[]): Reasons {
  const passages = besides(question.question, known);
  // What only answers another question explains this one where no notes do.
  const noted = reasonIn(
    passages.filter(({ isAnswer }) => !isAnswer),
    question,
  );
  const { reason, isSaid } = noted.isSaid ? noted : reasonIn(passages, question);

  const beside = passages.filter(
    (one) =>
      !one.isList && !one.isAnswer && one.title === reason?.title && one.places[1] === reason.places[1],
  );
  const saidOf = ({ text }: QuestionOption) => {
    if (!text) return;
    const clause = clausesOf(reason?.said ?? '').find((one) => tellsOf(one, text));
    if (clause) return clause;
    const found = beside.find(
      (one) => one !== reason && clausesOf(one.said).some((part) => tellsOf(part, text)),
    );
    return found?.said.replace(`${text}：`, '');
  };
  const told = stripHtml(question.explanation);
  // "故选B" below another answer
  const [, concluded = ''] = /[故应]选\s*([A-H])/.exec(told) ?? [];
  if (told) return { isDoubtful: !question.answer.includes(concluded), why: told, saidOf };
  // Whoever typed the answer may have taken the wrong one.
  const rival = rivalOf(
    question,
    passages.filter(({ isAnswer, isList }) => !isAnswer && !isList),
  );
  if (rival) {
    const why = cited({ title: rival.title, sentence: rival.text });
    return { isDoubtful: true, why: `${COMPARE}\n\n${why}`, saidOf };
  }
  if (!reason) return { isDoubtful: true, why: NOTHING_KNOWN, saidOf };
  const why = cited({ title: reason.title, sentence: reason.text });
  return { isDoubtful: !isSaid, why: isSaid ? why : `${COMPARE}\n\n${why}`, saidOf };
}
