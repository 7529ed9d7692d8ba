import type { ClozeDraft } from '../library/drafts';
import { refuse } from '../refusal';
import { CITED } from './cited';
import { canBeTyped, eitherIn, withGap } from './question-makers';
import { study, whyNothing } from './study/study';
import { isEnglish } from './study/words';
import { type Maker, turnsIn } from './turns';

/** Sentences of a text with a gap where nothing else could stand. */
export function makeCloze(pages: string[], count = 10) {
  const known = study(pages);
  const next = turnsIn(known.facts);
  const items: ClozeDraft[] = [];
  for (let item = next(gaps); item && items.length < count; item = next(gaps)) items.push(item);
  return items.length ? items : refuse(400, whyNothing(known, '能挖空'));
}

const gaps: Maker<ClozeDraft> = (fact) =>
  fact.answer && canBeTyped(fact)
    ? {
        made: {
          cloze_text: withGap(fact),
          original_text: fact.text,
          answers: [fact.answer.text],
          hint: eitherIn(fact) || hintFor(fact.answer.text),
          explanation: `${CITED}“${fact.text}”`,
        },
        about: [fact],
      }
    : undefined;

function hintFor(answer: string) {
  if (/^(?:公元前)?\d|^[一二三四五六七八九十百千]+(?:年|个|日|天|小时|分钟|周岁|岁|倍)/.test(answer))
    return '填数字，带上单位';
  const [first] = answer;
  return isEnglish(answer)
    ? `${answer.length} 个字母，以 ${first} 开头`
    : `${answer.length} 个字，以“${first}”开头`;
}
