import { refuse } from '../refusal';
import { coreQuestions } from './open-questions';
import { asQuestion } from './spoken';
import { subjectOf } from './study/sections';
import { saidIn } from './study/statements';
import { inPlace, type Study, study } from './study/study';
import { type About, type Maker, turnsIn } from './turns';

type Guiding = { question: string; points: string[]; about: About };

const MOST_HINTS = 3;
const MOST_POINTS = 6;

/** Where a text explains little, it is asked what it says. */
const plainQuestions: Maker<Guiding> = {
  worth: ({ terms: [term] }) => term?.weight ?? 0,
  make(fact, terms) {
    for (const term of terms) {
      const question = asQuestion(fact, term);
      if (question) return { question, points: [fact.text], about: { facts: [fact], term: term.text } };
    }
  },
};

/** The questions that a text answers, each with a hint and what belongs in the answer. */
export function makeQuestionStudy(pages: string[], count = 6) {
  const known = inPlace(study(pages));
  const next = turnsIn(known);
  const questions: { question: string; hint: string; key_points: string[] }[] = [];
  while (questions.length < count) {
    const made = next(coreQuestions) ?? next(plainQuestions);
    if (!made) break;
    const said = made.points.flatMap(saidIn);
    const key_points = said.length > MOST_POINTS ? made.points : said;
    questions.push({ question: made.question, hint: hintFor(made, known), key_points });
  }
  return questions.length ? { questions } : refuse(400, '资料里没有可以提问的完整句子');
}

function hintFor({ question, about: { facts, term } }: Guiding, { sections }: Study) {
  const words = facts
    .flatMap(({ terms }) => terms.map(({ text }) => text))
    .filter((text) => text !== term && !question.includes(text));
  if (words.length) return `可以从这些词想起：${[...new Set(words)].slice(0, MOST_HINTS).join('、')}。`;
  const subject = facts[0] && subjectOf(facts[0].section, sections);
  return subject ? `可以回看“${subject}”这一部分。` : '';
}
