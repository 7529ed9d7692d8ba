import { countsOf } from '@/lib/counts';
import { grouped } from '@/lib/grouped';
import { rightOptions } from '@/lib/practice/questions';
import { sum } from '@/lib/sum';
import type { Asked } from '../answers/known';
import { withAnswer } from '../study/asks';
import { documentOf } from '../study/parts';
import { judgementOf } from './answers';
import type { Printed } from './asked';
import { paperIn } from './paper';

/** "B属于二级预防，C、D属于三级预防" */
const OPTIONS_NAMED = /(?<=^|[，。；、\s])([A-H])(?=(?:、[A-H])*不?属于)/g;
/** What asks less of a text is an exercise in notes, which tell more than that. */
const LEAST = 1 / 3;
const lengthOf = ({ question, options, answer, explanation }: Printed) =>
  [question, ...options.map(({ text }) => text), answer, explanation].join('').length;
/** What answers the questions of a paper. What these say themselves isn't told: half of its statements are false. */
export function answeredIn(text: string): (Asked & { chapter: string })[] {
  const { isPaper, questions, open } = paperIn(text);
  const isAll = isPaper && sum([...questions, ...open].map(lengthOf)) > LEAST * text.length;
  return (isAll ? questions : []).map(({ chapter, question, options, answer, explanation }) => ({
    chapter: chapter.join(' '),
    question,
    answer:
      rightOptions({ options, answer })
        .map(({ text }) => text)
        .join('、') || answer,
    why: explanation.replace(
      OPTIONS_NAMED,
      (letter) => options.find(({ label }) => label === letter)?.text || letter,
    ),
  }));
}

const BLANKS = /[（(]\s*[）)]|[＿_]{2,}/g;
/** Where a law is named and nothing told of it. */
const CITATION = /^(?:依据：)?(?:《[^》]+》)?第[\d一二三四五六七八九十百千]+条(?:第.款)?(?:[。；]|$)/;

/** What parts the answers to several blanks, the clearest first: "①钠②钾", "钠、钾；氯", "钠、钾 氯", "New York, London". */
const BETWEEN_ANSWERS = [/[①-⑳]|[（(]\d[）)]/, /\n/, /[;；]/, /\s/, /[,，]/, /、/, /\//];
/** A question with its answers in its blanks, unless these aren't as many. */
function filled(question: string, answer: string) {
  const blanks = question.match(BLANKS)?.length;
  // The back of a card on a gap says what belongs there, and then the whole sentence.
  const [word = ''] = answer.split(/\s*\n/);
  const sentence = question.replace(BLANKS, () => word);
  if (blanks === 1) return answer.includes(sentence) ? sentence : question.replace(BLANKS, () => answer);
  const answers = BETWEEN_ANSWERS.map((sign) =>
    answer.split(sign).flatMap((part) => part.replace(/[\s;；,，、。]+$/, '').trim() || []),
  ).find(({ length }) => length === blanks);
  return answers && question.replace(BLANKS, () => answers.shift() ?? '');
}

/** "下列做法不正确的是（ ）" */
const ASKS_FOR_WRONG =
  /(?:不(?:正确|对|属于|包括|符合|恰当|当)|错误|有误|除)[^。？?]{0,12}[是有的外][（(\s）):：。]*$/;
/** "…。填入画横线部分最恰当的一项是：" */
const ASKS_TO_FILL = /\n[^\n]*[：:]\s*$/;

/** A question as the statement that it asks for, with its explanation. */
export function toldBy({ question, answer, why }: Asked) {
  const reason = why.replace(CITATION, '');
  const statement = question.replace(BLANKS, '').trim();
  const judged = judgementOf(answer);
  if (judged === '错误') return `“${statement.replace(/。$/, '')}”是错误的说法。${reason}`;
  if (judged) return statement + reason;
  const asked = ASKS_FOR_WRONG.test(question) ? question : question.replace(/^下列/, '');
  const told =
    filled(asked, answer)?.replace(ASKS_TO_FILL, '') ??
    withAnswer(question.replace(/^简述|[。.]$/g, ''), answer);
  return (told.replace(/(?<![。！？.!?])$/, '。') + reason).replace(/\s*\n\s*/g, ' ');
}

/** Whether it says only what is wrong, and not what is right instead. */
export const isDenial = ({ question, answer, why }: Asked) =>
  !why.replace(CITATION, '') && (judgementOf(answer) === '错误' || ASKS_FOR_WRONG.test(question));

/** "第 3 空" of a text that isn't told. */
const ONLY_COUNTED = /^第 \d+ 空$/;
/** "天坛多高？" leads to "38米。", and everything else is told in one. */
function linesOf(one: Asked) {
  const told = toldBy(one).replace(/\s*\n\s*/g, ' ');
  const { question } = one;
  return /[?？]$/.test(question) && told.startsWith(question)
    ? [`- ${question}`, `  - ${told.slice(question.length).trim()}`]
    : [`- ${told}`];
}
/** Notes that ask something once would be lost for a sentence. */
const LEAST_TAUGHT = 0.05;
/** A paper as notes on what it teaches: under their headings its questions, each with what answers it. */
export function taughtBy(pages: string[], isFit = (_: Asked) => true): string | undefined {
  const text = pages.join('\n');
  const questions = answeredIn(text).filter(isFit);
  // A text on which several questions are asked is theirs to be read, and no answer.
  const times = countsOf(questions.flatMap(({ question }) => question.split('\n')));
  const told = questions.flatMap((one) => {
    const question = one.question
      .split('\n')
      .filter((line, at, all) => at === all.length - 1 || times.get(line) === 1)
      .join('\n');
    return ONLY_COUNTED.test(question) ? [] : { ...one, question };
  });
  if (sum(told.map((one) => toldBy(one).length)) <= LEAST_TAUGHT * text.length) return;
  const { title } = documentOf(pages);
  return [
    ...(title ? [`# ${title.text}`, ''] : []),
    ...[...grouped(told, ({ chapter }) => chapter)].flatMap(([chapter, asked]) => [
      ...(chapter ? [`## ${chapter}`] : []),
      ...asked.flatMap(linesOf),
    ]),
  ].join('\n');
}

/** A text, or of a paper only what is true: half of its statements aren't. */
export const truthsIn = (pages: string[]) =>
  [taughtBy(pages, ({ answer }) => judgementOf(answer) !== '错误') ?? pages].flat();
