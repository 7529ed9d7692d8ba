import type { QuestionOption } from '@/lib/api/question-banks';
import { stripHtml } from '@/lib/practice/question-text';
import { rightOptions } from '@/lib/practice/questions';
import { answeredIn } from '../paper/taught';
import { answersTo } from './answers';
import type { Answer, Known } from './known';
import { lettersIn } from './question';

export type Question = { question: string; options: QuestionOption[]; answer: string; explanation: string };
/** What is known of the answer that came with a question: whoever typed it may have been mistaken. */
export type Judged = { isDoubtful: boolean; why: string };

export const cited = ({ sentence, title }: Answer) => `${sentence}（《${title}》）`;
const COMPARE = '你的资料里这样说，请和题目给的答案对照：';
const NOTHING_KNOWN =
  '题目没有附解析，你的资料里也没有讲到，这个答案对不对无从核对。把讲这个知识点的笔记放进资料库，再来问一次。';

/** So many letters at the end tell a question from others, and at the beginning the case on which several are asked. */
const [OWN, CASE] = [8, 20];
/** All but the question itself, which tells nothing new in its bank or another copy of its paper, nor do others on its case. */
export function besides({ question }: Pick<Question, 'question'>, known: Known[]): Known[] {
  const name = lettersIn(stripHtml(question));
  return known.map((one) => {
    const asked = one.asked ?? (lettersIn(one.text).includes(name.slice(-OWN)) ? answeredIn(one.text) : []);
    const others = asked.filter(
      (other) => !lettersIn(stripHtml(other.question)).startsWith(name.slice(0, CASE)),
    );
    return others.length < asked.length ? { ...one, text: '', asked: others } : one;
  });
}

/** Why an answer is right: as its explanation says, or else what the learner's own texts say of that. */
export function judged(question: Question, known: Known[]): Judged {
  const told = stripHtml(question.explanation);
  // "故选B" below another answer
  const [, concluded = ''] = /[故应]选\s*([A-H])/.exec(told) ?? [];
  if (told) return { isDoubtful: !question.answer.includes(concluded), why: told };
  const { found } = answersTo(stripHtml(question.question), besides(question, known));
  const given = rightOptions(question).map(({ text }) => lettersIn(text ?? ''));
  const isSaid = ({ sentence }: Answer) =>
    given.length > 0 && given.every((words) => lettersIn(sentence).includes(words));
  const notes = found.map(cited);
  if (found.some(isSaid)) return { isDoubtful: false, why: notes.join('\n\n') };
  return { isDoubtful: true, why: notes.length ? [COMPARE, ...notes].join('\n\n') : NOTHING_KNOWN };
}
