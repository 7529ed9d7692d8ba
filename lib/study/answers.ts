/** A typed answer as it is compared: spaces and capitals make no difference. */
export const normalizeAnswer = (text: string) => text.replace(/\s+/g, '').toLowerCase();

type QuizQuestion = { answer?: string | number | null; options: string[] };

/** Where the right option stands, or -1. An answer is a letter, a place from 0, or the option's own text. */
export function getQuizCorrectIndex({ answer, options }: QuizQuestion) {
  if (typeof answer === 'number') return answer;
  const text = answer?.trim() ?? '';
  if (/^[a-f]$/i.test(text)) return 'ABCDEF'.indexOf(text.toUpperCase());
  return text && Number.isFinite(Number(text)) ? Number(text) : options.indexOf(text);
}
