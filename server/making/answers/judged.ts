import type { QuestionOption } from '@/lib/api/question-banks';
import { stripHtml } from '@/lib/practice/question-text';
import { rightOptions, splitLabels } from '@/lib/practice/questions';
import { answeredIn } from '../paper/taught';
import { answersTo, sentencesOn } from './answers';
import type { Answer, Known } from './known';
import { lettersIn } from './question';

export type Question = { question: string; options: QuestionOption[]; answer: string; explanation: string };
/** What is known of the answer that came with a question: whoever typed it may have been mistaken. */
export type Judged = { isDoubtful: boolean; why: string };

export const cited = ({ sentence, title }: Answer) => `${sentence}（《${title}》）`;
const COMPARE = '你的资料里这样说，请和题目给的答案对照：';
const NOTHING_KNOWN =
  '题目没有附解析，你的资料里也没有讲到，这个答案对不对无从核对。把讲这个知识点的笔记放进资料库，再来问一次。';

const wordsOf = ({ text }: QuestionOption) => text?.trim() ?? '';
const IS_LABEL = /^[A-Z]$/;
const TRUE_OR_FALSE = /^(?:正确|错误|[对错√×])$/;
const IS_TRUE = /^[正对√]/;
/** "一般纳税人的进项税额不得计入成本" isn't what "应计入成本的是" asks for. */
const RULES_OUT = /不[得能可应]/;
/** What names other options speaks for the answer: "下列不属于……的是". */
const ASKS_FOR_OTHERS = /不|错误|有误|除/;

/** The answer in words. */
function givenIn({ answer, options }: Question) {
  const right = rightOptions({ answer, options });
  return right.length ? right.map(wordsOf) : [answer.trim()];
}
const isStatement = (question: Question) => givenIn(question).every((word) => TRUE_OR_FALSE.test(word));
const statementIn = (stem: string) => stem.replace(/[。\s]*[（(]\s*[)）][。\s]*$/, '');

type Named = { isGiven: boolean; words: string[] };

const unspaced = (text: string) => text.replace(/\s+/g, '');

/** What a text on the question takes for its answer: the given one, another, or neither. */
function answerIn(text: string, question: Question): Named | undefined {
  const stem = stripHtml(question.question);
  const given = givenIn(question);
  if (isStatement(question))
    return lettersIn(text).includes(lettersIn(stem))
      ? { isGiven: IS_TRUE.test(given.join()), words: [statementIn(stem)] }
      : undefined;
  // "低流量 持续吸氧" is "低流量持续吸氧", too.
  const said = unspaced(text);
  const isSaid = (word: string) => said.includes(unspaced(word));
  const isPartOfGiven = (word: string) => !given.includes(word) && given.some((one) => one.includes(word));
  const words = question.options
    .map(wordsOf)
    .filter((word) => word.length > 1 && isSaid(word) && !isPartOfGiven(word));
  if (given.every(isSaid)) return { isGiven: true, words };
  // What names several others may only say why they are wrong.
  const isAnswer =
    given.length > 1 ? words.length > 1 && words.some((word) => given.includes(word)) : words.length === 1;
  return isAnswer && !ASKS_FOR_OTHERS.test(stem) && !RULES_OUT.test(text)
    ? { isGiven: false, words }
    : undefined;
}

/** "故选B" */
const CONCLUSION = /(?:[故应]选|答案[是为选：: ]*)[ \t]*([A-H](?:[、,，]?[A-H])*)(?![A-Za-z])/g;
function concludedIn(told: string, { answer }: Question): Named | undefined {
  const words = [...told.matchAll(CONCLUSION)].at(-1)?.[1]?.match(/[A-H]/g)?.sort();
  const given = [...splitLabels(answer)].sort();
  return words && given.every((one) => IS_LABEL.test(one))
    ? { isGiven: words.join() === given.join(), words }
    : undefined;
}

/** So many letters at the end tell a question from others, and at the beginning the case on which several are asked. */
const [OWN, CASE] = [8, 20];
/** All but the question itself, which tells nothing new in its bank or another copy of its paper, nor do others on its case. */
export function besides({ question }: Question, known: Known[]): Known[] {
  const name = lettersIn(stripHtml(question));
  return known.map((one) => {
    const asked = one.asked ?? (lettersIn(one.text).includes(name.slice(-OWN)) ? answeredIn(one.text) : []);
    const others = asked.filter(
      (other) => !lettersIn(stripHtml(other.question)).startsWith(name.slice(0, CASE)),
    );
    return others.length < asked.length ? { ...one, text: '', asked: others } : one;
  });
}

export function judged(question: Question, known: Known[]): Judged {
  const stem = stripHtml(question.question);
  const told = stripHtml(question.explanation);
  const doubtful = (...said: string[]) => ({ isDoubtful: true, why: said.filter(Boolean).join('\n\n') });
  const sure = (...said: string[]) => ({ isDoubtful: false, why: said.join('\n\n') });
  const unlike = (where: string, { words }: Named) =>
    `${where}里说到的是“${words.join('、')}”，和题目给的答案对不上，请核对：`;

  const labels = question.options.map(({ label }) => label);
  const missing = [...splitLabels(question.answer)].find(
    (one) => IS_LABEL.test(one) && !labels.includes(one),
  );
  if (labels.length && missing) return doubtful(`题目里没有选项 ${missing}，答案可能抄错了。`, told);
  const namedBy = ({ sentence }: Answer) => answerIn(sentence, question) ?? [];
  const concluded = concludedIn(told, question);
  const here = concluded ?? answerIn(told, question);
  if (told && here?.isGiven) return sure(told);
  const [other] = concluded
    ? [concluded]
    : answersTo(stem, [{ title: '', text: told }]).found.flatMap(namedBy);
  if (other) return doubtful(unlike('解析', other), told);

  const others = besides(question, known);
  const repeating = isStatement(question) && others.find(({ text }) => answerIn(text, question));
  const found = repeating
    ? [{ title: repeating.title, sentence: statementIn(stem) }]
    : answersTo(stem, others).found;
  const notes = found.map(cited);
  const [there] = found.flatMap(namedBy);
  if (there && !there.isGiven) return doubtful(unlike('你的资料', there), ...notes, told);
  // It may only say why another is wrong.
  if (told) return here ? doubtful(told) : sure(told);
  // A list that has the other options, too, doesn't tell which of them it is.
  if (there && there.words.length <= splitLabels(question.answer).size) return sure(...notes);
  if (notes.length) return doubtful(COMPARE, ...notes);
  // Notes that put it otherwise still speak of the answer.
  const written = others.filter(({ asked }) => !asked);
  // "3" stands in many sentences that speak of something else.
  const isSaid = givenIn(question).some((word) => word.length > 1);
  const near = isSaid && sentencesOn(stem, written).find(({ sentence }) => answerIn(sentence, question));
  if (!near) return doubtful(NOTHING_KNOWN);
  return answerIn(near.sentence, question)?.isGiven ? sure(cited(near)) : doubtful(COMPARE, cited(near));
}
