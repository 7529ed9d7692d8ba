import type { ClozeDraft } from '../library/drafts';
import { refuse } from '../refusal';
import { CITED } from './cited';
import { typedGap } from './gaps';
import { study, whyNothing } from './study/study';
import { type Maker, turnsIn } from './turns';

/** Sentences of a text with a gap where nothing else could stand. */
export function makeCloze(pages: string[], count = 10) {
  const known = study(pages);
  const next = turnsIn(known.facts);
  const items: ClozeDraft[] = [];
  for (let item = next(gaps); item && items.length < count; item = next(gaps)) items.push(item);
  return items.length ? items : refuse(400, whyNothing(known, '挖空'));
}

const gaps: Maker<ClozeDraft> = (fact) => {
  const gap = typedGap(fact);
  return (
    gap && {
      made: {
        cloze_text: gap.text,
        original_text: fact.text,
        answers: [gap.answer],
        hint: gap.hint,
        explanation: `${CITED}“${fact.text}”`,
      },
      about: [fact],
    }
  );
};
