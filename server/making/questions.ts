import type { QuestionDraft } from '../banks/records';
import { refuse } from '../refusal';
import { learningTips } from './learning-tips';
import { makerOf } from './question-makers';
import { type Study, study } from './study/study';
import { turnsIn } from './turns';

export type QuestionWish = {
  count: number;
  /** Without one the questions are of mixed types, and the last is answered in words. */
  question_type?: string;
  difficulty?: string;
  /** Where there is no text on a topic, the questions are about how to learn it. */
  topic?: string;
};

const MIX = ['single_choice', 'true_false', 'single_choice', 'multiple_choice'];

/** Questions that can be answered from the text alone; fewer than wished for where it doesn't tell more. */
export function makeQuestions(text: string, wish: QuestionWish) {
  const made = questionsOn(study([text]), wish);
  if (made.length) return made;
  return wish.topic
    ? questionsOn(learningTips(wish.topic), wish)
    : refuse(400, '资料里没有可以出题的完整句子');
}

function questionsOn(known: Study, { count, question_type, difficulty, topic }: QuestionWish) {
  const next = turnsIn(known);
  const drafts: QuestionDraft[] = [];
  const add = (type: string) => {
    const made = next(makerOf(type));
    if (!made) return false;
    const { about: _, ...question } = made;
    const tags = topic ? [topic] : [];
    return drafts.push({ ...question, question_type: type, difficulty: difficulty || 'medium', tags }) > 0;
  };
  const typeAt = (place: number) =>
    place > 0 && place === count - 1 ? 'open_ended' : (MIX[place % MIX.length] ?? '');
  while (drafts.length < count) {
    const types = question_type ? [question_type] : [typeAt(drafts.length), ...MIX];
    if (!types.some(add)) break;
  }
  return drafts;
}
