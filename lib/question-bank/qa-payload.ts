import type { QuestionBankItem } from '@/lib/api/question-banks';

/** A question on its way from practice to the page where the AI explains it, with what the learner made of it. */
export type BankQuestionQaPayload = {
  item: QuestionBankItem;
  selectedLabel: string;
  correctAnswer: string;
  showAnswer: boolean;
  isCorrect?: boolean;
};

/** For a route's parameter, still to be percent-encoded. */
export const encodeBankQuestionQaPayload = (payload: BankQuestionQaPayload) =>
  utf8ToBase64(JSON.stringify(payload));

/** Null for whatever isn't a question: the parameter can be old, cut or typed. */
export function decodeBankQuestionQaPayload(p?: string | string[]): BankQuestionQaPayload | null {
  try {
    const payload = JSON.parse(base64ToUtf8(decodeURIComponent([p].flat()[0] ?? '')));
    return typeof payload?.item?.id === 'number' ? payload : null;
  } catch {
    return null;
  }
}

/** What the server is told of the question. What the learner chose counts only once the answer was shown. */
export function buildQuestionBankContextForQa(payload: BankQuestionQaPayload) {
  const { item, selectedLabel, correctAnswer, showAnswer, isCorrect } = payload;
  return {
    source: 'question_bank_practice',
    item_id: item.id,
    bank_id: item.bank_id,
    question_type: item.question_type,
    question: item.question,
    options: (item.options ?? []).map(({ label, text = null, image_url = null }) => ({
      label,
      text,
      image_url,
    })),
    answer: item.answer ?? '',
    explanation: item.explanation ?? '',
    category_label: item.category_label ?? '',
    tags: item.tags ?? [],
    user_selected: (showAnswer && selectedLabel?.trim()) || undefined,
    correct_answer: correctAnswer?.trim() || undefined,
    is_correct: showAnswer ? isCorrect : undefined,
  };
}
export type QuestionBankQaContext = ReturnType<typeof buildQuestionBankContextForQa>;

const utf8ToBase64 = (text: string) =>
  btoa(Array.from(new TextEncoder().encode(text), (byte) => String.fromCharCode(byte)).join(''));

/** An address may have turned "+" into a blank, which Base64 never holds. */
const base64ToUtf8 = (base64: string) =>
  new TextDecoder('utf-8', { fatal: true }).decode(
    Uint8Array.from(atob(base64.replaceAll(' ', '+')), (byte) => byte.charCodeAt(0)),
  );
