/** A typed answer as it is compared: spaces and capitals make no difference. */
export const normalizeAnswer = (text: string) => text.replace(/\s+/g, '').toLowerCase();

/** Keyboards write the same sign wide or narrow, and a range ("40～60") with whatever dash they have. */
const compared = (text: string) =>
  normalizeAnswer(text)
    .replace(/[！-～]/g, (wide) => String.fromCharCode(wide.charCodeAt(0) - 0xfee0))
    .replace(/[–—−]+|(?<=.)[~〜]/g, '-');

/** Several answers are typed in the order of their gaps, with commas between them. */
export const isRightAnswer = (typed: string, answers: (string | number)[]) =>
  compared(typed) === compared(answers.join());

type QuizQuestion = { answer?: string | number | null; options: string[] };

/** Where the right option stands, or -1. An answer is a letter, a place from 0, or the option's own text. */
export function getQuizCorrectIndex({ answer, options }: QuizQuestion) {
  if (typeof answer === 'number') return answer;
  const text = answer?.trim() ?? '';
  if (/^[a-f]$/i.test(text)) return 'ABCDEF'.indexOf(text.toUpperCase());
  return text && Number.isFinite(Number(text)) ? Number(text) : options.indexOf(text);
}
