import { stripHtml, withWholeTags } from '@/lib/practice/preview-text';
import { questionMeta } from '@/lib/practice/questions';
import { type Part, type PrintedFormat, print } from '../printing/print';
import type { PrintedQuestion } from './questions';

type Printed = { title: string; description?: string; questions: PrintedQuestion[] };

/** Questions as a file of one of the formats; their pictures lie in this folder. */
export const printQuestions = (printed: Printed, format: PrintedFormat, folder: string) =>
  print({ title: printed.title, parts: partsOf(printed), data: printed, folder }, format);

function partsOf({ title, description, questions }: Printed): Part[] {
  const sectionOf = ({ section, chapter = [] }: PrintedQuestion) => section ?? chapter.join(' / ');
  return [
    { kind: 'title', text: title },
    ...(description ? [{ kind: 'note', text: description } as const] : []),
    ...questions.flatMap((question, place): Part[] => {
      const section = sectionOf(question);
      const before = questions[place - 1];
      const isNew = section && section !== (before && sectionOf(before));
      return [
        ...(isNew ? [{ kind: 'section', text: section } as const] : []),
        ...questionParts(question, place),
      ];
    }),
  ];
}

function questionParts(question: PrintedQuestion, place: number): Part[] {
  const [stem = '', ...more] = linesOf(question.question);
  const meta = [questionMeta(question), question.score === undefined ? '' : `${question.score} 分`];
  const pictures = [...picturesIn(question.question), question.question_image_url ?? ''];
  const answers = [
    ...(question.answer ? [`答案：${linesOf(question.answer).join('；')}`] : []),
    ...(question.explanation ? [`解析：${linesOf(question.explanation).join(' ')}`] : []),
  ];
  return [
    { kind: 'stem', text: `${place + 1}. 【${meta.filter(Boolean).join(' · ')}】${stem}` },
    ...more.map((text) => ({ kind: 'option', text }) as const),
    ...pictures.filter(Boolean).map((address) => ({ kind: 'picture', address }) as const),
    ...(question.options ?? []).flatMap(({ label, text, image_url }): Part[] => [
      { kind: 'option', text: `${label}. ${text ?? ''}` },
      ...(image_url ? [{ kind: 'picture', address: image_url } as const] : []),
    ]),
    ...answers.map((text) => ({ kind: 'answer', text }) as const),
  ];
}

const picturesIn = (html: string) =>
  (withWholeTags(html).match(/<img\b[^>]*>/g) ?? []).flatMap((tag) => / src="([^"]+)"/.exec(tag)?.[1] ?? []);

const linesOf = (html: string) => stripHtml(html).split('\n').filter(Boolean);
