/** One question that leads to the core of a text. */
export type QuestionStudyItem = { question: string; hint: string; keyPoints: string[] };

const textIn = (value: unknown) => (typeof value === 'string' ? value.trim() : '');
const listIn = (value: unknown): unknown[] => (Array.isArray(value) ? value : []);

/** Reads a list of questions, or an object that holds one; whatever in it is no question is left out. */
export function parseQuestionStudyContent(text: string | null | undefined): QuestionStudyItem[] {
  let read: unknown;
  try {
    read = JSON.parse(text ?? '');
  } catch {
    return [];
  }
  const entries = Array.isArray(read) ? read : listIn((read as { questions?: unknown } | null)?.questions);
  return entries
    .map((entry) => ({
      question: textIn(entry?.question),
      hint: textIn(entry?.hint),
      keyPoints: listIn(entry?.key_points ?? entry?.keyPoints)
        .map(textIn)
        .filter(Boolean),
    }))
    .filter(({ question }) => question);
}
