import type { DeckChapter } from '../library/flashcards';
import { sectionsOf } from './sections';
import { isStatement, sentencesOf, termFinder } from './sentences';

/** How a card of each type asks for the term of a sentence. */
const FRONTS: Record<string, (term: string, sentence: string) => string> = {
  keypoint: (term, sentence) => sentence.replaceAll(term, '＿＿＿＿'),
  definition: (term) => term,
  qa: (term) => `关于“${term}”，你记得哪些要点？`,
};
const asksForTerm = (card_type: string) => card_type === 'keypoint';

/** Cards on the terms that a document turns on, in groups where it has sections. */
export function makeCards(pages: string[], { card_type = 'keypoint', count = 15 }): DeckChapter[] {
  const sentences = sentencesOf(pages.join('\n'));
  const termsOf = termFinder(sentences);
  const frontOf = FRONTS[card_type] ?? FRONTS.keypoint;
  const seen = new Set<string>();

  const factsOf = (text: string) => {
    const all = sentencesOf(text);
    const statements = all.filter(isStatement);
    return statements.length ? statements : all;
  };
  const cardsOf = (text: string) =>
    factsOf(text).flatMap((sentence) => {
      const term = termsOf(sentence).find((one) => !seen.has(one) && !/^\d/.test(one));
      if (!term || !frontOf) return [];
      seen.add(term);
      const back = asksForTerm(card_type) ? `${term}\n\n${sentence}` : sentence;
      return [{ front: frontOf(term, sentence), back }];
    });
  const groups = sectionsOf(pages).map(({ title, text }) => ({ title, cards: cardsOf(text) }));
  return fairShare(groups, count);
}

/** Every section gives a card before any gives its second, until there are enough. */
function fairShare(groups: DeckChapter[], count: number) {
  const taken = groups.map(() => 0);
  for (let left = count, round = 0; left > 0; round++) {
    const giving = groups.flatMap(({ cards }, place) => (cards.length > round ? [place] : [])).slice(0, left);
    if (!giving.length) break;
    for (const place of giving) taken[place] = round + 1;
    left -= giving.length;
  }
  return groups
    .map(({ title, cards }, place) => ({ title, cards: cards.slice(0, taken[place]) }))
    .filter(({ cards }) => cards.length);
}
