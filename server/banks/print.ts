import { grouped } from '@/lib/grouped';
import { passagesOf } from '@/lib/practice/question-text';
import { isShortAnswer, questionMeta } from '@/lib/practice/questions';
import type { Part } from '../printing/parts';
import { type PrintedFormat, print } from '../printing/print';
import { textIn } from './html';
import type { PrintedQuestion } from './questions';

type Printed = { title: string; description?: string; questions: PrintedQuestion[] };

/** Questions as a file of that name and of one of the formats; their pictures lie in this folder. */
export const printQuestions = (name: string, printed: Printed, format: PrintedFormat, folder: string) =>
  print({ name, parts: partsOf(printed), data: asTyped(printed), folder }, format);

/** What is only text is none but that for other programs, too: "pH<7". */
const asTyped = ({ questions, ...printed }: Printed) => ({
  ...printed,
  questions: questions.map(({ question, answer, explanation, ...rest }) => ({
    ...rest,
    question: textIn(question),
    answer: answer && textIn(answer),
    explanation: explanation && textIn(explanation),
  })),
});

/** Heads those without a chapter that come after one. */
const UNGROUPED = '未分组题目';

function partsOf({ title, description, questions }: Printed): Part[] {
  const sectionOf = ({ section, chapter = [] }: PrintedQuestion) => section ?? chapter.join(' / ');
  const sections = [...grouped(questions, sectionOf)];
  return [
    { kind: 'title', text: title },
    ...(description ? [{ kind: 'note', text: description } as const] : []),
    ...sections.flatMap(([section, inside], place): Part[] => {
      const before = sections.slice(0, place).flatMap(([, questions]) => questions).length;
      return [
        ...(section || place ? [{ kind: 'section', text: section || UNGROUPED } as const] : []),
        ...inside.flatMap((question, place) => questionParts(question, before + place)),
      ];
    }),
  ];
}

function questionParts(question: PrintedQuestion, place: number): Part[] {
  const meta = [questionMeta(question), question.score === undefined ? '' : `${question.score} 分`];
  const { question_type, question_image_url, options = [], answer, explanation } = question;
  const isWritten = !options.length && !isShortAnswer(question) && question_type !== 'true_false';
  return [
    ...partsOfHtml('stem', `${place + 1}. 【${meta.filter(Boolean).join(' · ')}】`, question.question),
    ...(question_image_url ? [{ kind: 'picture', address: question_image_url } as const] : []),
    ...options.flatMap(({ label, text, image_url }): Part[] => [
      { kind: 'option', text: `${label}. ${text ?? ''}` },
      ...(image_url ? [{ kind: 'picture', address: image_url } as const] : []),
    ]),
    ...(answer === undefined && isWritten ? [{ kind: 'room', text: '' } as const] : []),
    ...(answer ? partsOfHtml('answer', '答案：', answer) : []),
    ...(explanation ? partsOfHtml('answer', '解析：', explanation) : []),
  ];
}

/** What the HTML says, after a label. */
function partsOfHtml(kind: 'stem' | 'answer', label: string, html: string): Part[] {
  const [first = '', ...more] = passagesOf(html);
  const [begin, rest] = typeof first === 'string' ? [first.trim(), more] : ['', [first, ...more]];
  return [
    { kind, text: label + begin },
    ...rest.map((passage): Part => {
      if (typeof passage !== 'string') return { kind: 'picture', address: passage.uri };
      return { kind: kind === 'stem' ? 'option' : kind, text: passage };
    }),
  ];
}
