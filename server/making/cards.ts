import type { DeckChapter } from '../library/drafts';
import { refuse } from '../refusal';
import { askedFor, asQuestion, caseIn } from './spoken';
import type { Definition } from './study/definitions';
import type { Fact } from './study/fact';
import type { Section } from './study/section';
import { partOf } from './study/sections';
import { lengthOf } from './study/sentences';
import { inPlace, study } from './study/study';
import type { Term } from './study/terms';
import { type About, type Maker, turnsIn } from './turns';

type Card = { front: string; back: string; section: Section; about: About };
type Sides = { term: string; front: string; back: string };

const withAnswer = ({ text }: Fact, term: Term) => `${term.text}\n\n${text}`;

/** What cards of each type say in front and behind, the best first. */
const SIDES: Record<string, (fact: Fact, terms: Term[]) => Sides[]> = {
  keypoint: (fact, terms) =>
    terms.map((term) => ({
      term: term.text,
      front: fact.text.replace(term.text, '＿＿＿＿'),
      back: withAnswer(fact, term),
    })),
  definition: (fact) => defined(fact, ({ name }) => name),
  qa: (fact, terms) => [
    ...defined(fact, askedFor),
    ...caseOf(fact),
    ...terms.flatMap((term) => {
      const front = asQuestion(fact, term);
      return front ? { term: term.text, front, back: withAnswer(fact, term) } : [];
    }),
  ],
};

function caseOf(fact: Fact): Sides[] {
  const found = caseIn(fact);
  return found ? [{ term: found.question, front: found.question, back: found.answer }] : [];
}

const defined = ({ definition }: Fact, front: (definition: Definition) => string): Sides[] =>
  definition ? [{ term: definition.name, front: front(definition), back: definition.meaning }] : [];

/** Cards on the terms that a document turns on, in groups where it has sections. */
export function makeCards(pages: string[], { card_type = 'keypoint', count = 15 }): DeckChapter[] {
  const known = inPlace(study(pages));
  const next = turnsIn(known);
  const sidesOf = (Object.hasOwn(SIDES, card_type) && SIDES[card_type]) || SIDES.keypoint;
  const maker: Maker<Card> = {
    worth: ({ text, definition, terms: [term] }) =>
      (term?.weight ?? 0) + (definition ? 10 : 0) - Math.max(0, lengthOf(text) - 50) / 6,
    make(fact, terms, _, isNew) {
      for (const { term, front, back } of sidesOf?.(fact, terms) ?? []) {
        const about = { facts: [fact], term };
        if (isNew(about)) return { front, back, section: fact.section, about };
      }
    },
  };
  const cards: Card[] = [];
  for (let card = next(maker); card && cards.length < count; card = next(maker)) cards.push(card);
  if (cards.length) return chaptersOf(cards, known.sections);
  return refuse(
    400,
    card_type === 'definition' && known.facts.length
      ? '资料里没有给概念下定义的句子，换一种卡片试试'
      : '资料里没有可以做成卡片的完整句子',
  );
}

/** In the order of the document, in its smallest parts that still have some cards each. */
function chaptersOf(cards: Card[], sections: Section[]): DeckChapter[] {
  const levels = [...new Set(sections.map(({ level }) => level))].sort().reverse();
  const partsAt = (level: number) => new Set(cards.map(({ section }) => partOf(section, sections, level)));
  const level = levels.find((one) => partsAt(one).size * 3 <= cards.length) ?? 1;
  return sections.flatMap((part) => {
    const own = cards.filter(({ section }) => partOf(section, sections, level) === part);
    const ordered = own.sort((one, other) => sections.indexOf(one.section) - sections.indexOf(other.section));
    return own.length
      ? {
          title: part.isOpening ? null : part.title || null,
          cards: ordered.map(({ front, back }) => ({ front, back })),
        }
      : [];
  });
}
