import type { DeckChapter } from '../library/drafts';
import { refuse } from '../refusal';
import { asQuestion } from './spoken';
import type { Fact } from './study/fact';
import { partOf, type Section } from './study/sections';
import { lengthOf } from './study/sentences';
import { inPlace, study } from './study/study';
import { NUMBER, type Term } from './study/terms';
import { type About, type Maker, turnsIn } from './turns';

type Card = { front: string; back: string; section: Section; about: About };
const withAnswer = ({ text }: Fact, term: Term) => `${term.text}\n\n${text}`;

/** What a card of each type says in front and behind. */
const SIDES: Record<string, (fact: Fact, term: Term) => [front: string, back: string]> = {
  keypoint: (fact, term) => [fact.text.replace(term.text, '＿＿＿＿'), withAnswer(fact, term)],
  definition: (fact, term) => [term.text, fact.text],
  qa: (fact, term) =>
    term.isExplained && term.at === 0
      ? [`什么是${term.text}？`, fact.text]
      : [asQuestion(fact, term), withAnswer(fact, term)],
};

/** What a sentence explains, or at least speaks of. */
const isDefined = ({ isExplained, at, tag }: Term) => isExplained || (at === 0 && tag !== NUMBER);

/** Cards on the terms that a document turns on, in groups where it has sections. */
export function makeCards(pages: string[], { card_type = 'keypoint', count = 15 }): DeckChapter[] {
  const known = inPlace(study(pages));
  const next = turnsIn(known);
  const sidesOf = (Object.hasOwn(SIDES, card_type) && SIDES[card_type]) || SIDES.keypoint;
  const seen = new Set<string>();
  const maker: Maker<Card> = {
    worth: ({ text, terms: [term] }) =>
      (term?.weight ?? 0) + (term?.isExplained ? 5 : 0) - Math.max(0, lengthOf(text) - 50) / 6,
    make(fact, terms) {
      const term = terms.find((one) => card_type !== 'definition' || (isDefined(one) && !seen.has(one.text)));
      if (!term || !sidesOf) return;
      seen.add(term.text);
      const [front, back] = sidesOf(fact, term);
      return { front, back, section: fact.section, about: { facts: [fact], term: term.text } };
    },
  };
  const cards: Card[] = [];
  for (let card = next(maker); card && cards.length < count; card = next(maker)) cards.push(card);
  return cards.length ? chaptersOf(cards, known.sections) : refuse(400, '资料里没有可以做成卡片的完整句子');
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
