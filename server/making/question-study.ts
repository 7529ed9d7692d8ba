import { refuse } from '../refusal';
import { withGap } from './gaps';
import { openQuestion } from './open-questions';
import { subjectOf } from './study/sections';
import { type Study, study, whyNothing } from './study/study';
import { type Maker, turnsIn } from './turns';

type Guiding = { question: string; hint: string; key_points: string[] };

/** The questions that a text answers, each with a hint and what belongs in the answer. */
export function makeQuestionStudy(pages: string[], count = 6) {
  const known = study(pages);
  const next = turnsIn(known.facts);
  const guiding = guidingIn(known);
  const questions: Guiding[] = [];
  for (let made = next(guiding); made && questions.length < count; made = next(guiding)) questions.push(made);
  return questions.length ? { questions } : refuse(400, whyNothing(known, '提问'));
}

const guidingIn =
  ({ sections }: Study): Maker<Guiding> =>
  (fact) => {
    const asked =
      openQuestion(fact) ??
      (fact.answer ? { question: fact.question ?? withGap(fact), points: [fact.text] } : undefined);
    if (!asked) return;
    const subject = subjectOf(fact.section, sections);
    const hint = subject ? `可以回看“${subject}”这一部分。` : '';
    return { made: { question: asked.question, hint, key_points: asked.points }, about: [fact] };
  };
