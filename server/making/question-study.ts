import { refuse } from '../refusal';
import { openQuestion } from './open-questions';
import type { Fact } from './study/fact';
import { subjectOf } from './study/sections';
import { study, whyNothing } from './study/study';

type Guiding = { question: string; hint: string; key_points: string[] };

/** The questions that a text answers, in its order: what each part says, and where it has few, what something is. */
export function makeQuestionStudy(pages: string[], count = 6) {
  const known = study(pages);
  const parts = known.facts.filter(({ isPart }) => isPart);
  const chosen = parts.filter((_, place) => isOneOf(count, place, parts.length));
  const others = known.facts.filter(({ isPart }) => !isPart);
  const questions = [...chosen, ...others].flatMap((fact): Guiding[] => {
    const { question, text } = fact;
    const asked = openQuestion(fact) ?? (question ? { question, points: [text] } : undefined);
    return asked
      ? [{ question: asked.question, hint: hintFor(fact, known.sections), key_points: asked.points }]
      : [];
  });
  return questions.length ? { questions: questions.slice(0, count) } : refuse(400, whyNothing(known, '提问'));
}

/** So many places of a row, all over it. */
const isOneOf = (count: number, place: number, length: number) =>
  Math.floor(((place + 1) * count) / length) > Math.floor((place * count) / length);

function hintFor({ isPart, items = [], section }: Fact, sections: Fact['section'][]) {
  if (isPart) return `一共有 ${items.length} 点。`;
  const subject = subjectOf(section, sections);
  return subject ? `可以回看“${subject}”这一部分。` : '';
}
