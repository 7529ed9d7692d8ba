import type { QuestionDraft } from '../banks/records';
import { refuse } from '../refusal';
import { learningTips } from './learning-tips';
import { makerOf } from './question-makers';
import { inPlace, type Study, study } from './study/study';
import { turnsIn } from './turns';

export type QuestionWish = {
  count: number;
  /** Without one the questions are of mixed types, and the last is answered in words. */
  question_type?: string;
  difficulty?: string;
  /** Where there is no text on a topic, the questions are about how to learn it. */
  topic?: string;
  /** The text tells of other things as well. */
  onlyOnTopic?: boolean;
};

const MIX = ['single_choice', 'true_false', 'single_choice', 'multiple_choice'];

/** Questions that can be answered from the text alone; fewer than wished for where it doesn't tell more. */
export function makeQuestions(text: string, wish: QuestionWish) {
  const known = study([text]);
  const made = questionsOn(wish.onlyOnTopic ? onTopic(known, wish.topic) : known, wish);
  if (made.length) return made;
  if (wish.topic) return questionsOn(learningTips(wish.topic), wish);
  const madeInPlace = questionsOn(inPlace(known), wish);
  return madeInPlace.length ? madeInPlace : refuse(400, '资料里没有可以出题的完整句子');
}

const onTopic = (known: Study, topic = ''): Study => ({
  ...known,
  facts: known.facts.filter(({ text, section }) => `${section.title}\n${text}`.includes(topic)),
});

function questionsOn(known: Study, { count, question_type, difficulty, topic }: QuestionWish) {
  const next = turnsIn(known);
  const draftOf = (type: string): QuestionDraft | undefined => {
    const made = next(makerOf(type));
    if (!made) return;
    const { about: _, ...question } = made;
    return {
      ...question,
      question_type: type,
      difficulty: difficulty || 'medium',
      tags: topic ? [topic] : [],
    };
  };
  // The last is chosen first: what suits it best is not asked about before.
  const last = !question_type && count > 1 ? draftOf('open_ended') : undefined;
  const drafts: QuestionDraft[] = [];
  while (drafts.length < count - (last ? 1 : 0)) {
    const types = question_type ? [question_type] : [MIX[drafts.length % MIX.length] ?? '', ...MIX];
    const draft = firstOf(types, draftOf);
    if (!draft) break;
    drafts.push(draft);
  }
  return last ? [...drafts, last] : drafts;
}

function firstOf<From, To>(list: From[], find: (one: From) => To | undefined) {
  for (const one of list) {
    const found = find(one);
    if (found) return found;
  }
}
