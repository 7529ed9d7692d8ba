import type { ClozeDraft } from '../library/drafts';
import { refuse } from '../refusal';
import { CITED } from './cited';
import type { Fact } from './study/fact';
import { lengthOf } from './study/sentences';
import { inPlace, study } from './study/study';
import { NUMBER, type Term } from './study/terms';
import { isEnglish } from './study/words';
import { type About, type Maker, turnsIn } from './turns';

const GAP = '＿＿＿＿';
/** A shorter sentence with two gaps says too little to fill them. */
const LONG = 30;

/** Sentences of a text with gaps where its terms stand. */
export function makeCloze(pages: string[], count = 10) {
  const next = turnsIn(inPlace(study(pages)));
  const items: ClozeDraft[] = [];
  for (let item = next(gaps); item && items.length < count; item = next(gaps)) {
    const { about: _, ...draft } = item;
    items.push(draft);
  }
  return items.length ? items : refuse(400, '资料里没有可以挖空的完整句子');
}

const gaps: Maker<ClozeDraft & { about: About }> = {
  worth: ({ text, terms: [term] }) => (term?.weight ?? 0) - Math.max(0, lengthOf(text) - 50) / 6,
  make(fact, [first, ...others]) {
    if (!first) return;
    const second = lengthOf(fact.text) > LONG && others.find((other) => isApart(fact, first, other));
    const terms = [first, ...(second ? [second] : [])].sort((one, other) => one.at - other.at);
    return {
      cloze_text: terms.reduceRight(
        (text, { at, text: term }) => text.slice(0, at) + GAP + text.slice(at + term.length),
        fact.text,
      ),
      original_text: fact.text,
      answers: terms.map(({ text }) => text),
      hint: terms.map(hintFor).join('；'),
      explanation: `${CITED}“${fact.text}”`,
      about: { facts: [fact], term: second ? undefined : first.text },
    };
  },
};

/** Neither is part of the other, nor could they change places. */
const isApart = ({ rows }: Fact, one: Term, other: Term) =>
  (other.at >= one.at + one.text.length || one.at >= other.at + other.text.length) &&
  !rows.some(({ members }) => [one, other].every((term) => members.some(({ at }) => at === term.at)));

function hintFor({ text, tag }: Term) {
  if (tag === NUMBER) return '填数字，带上单位';
  const [first] = text;
  return isEnglish(text)
    ? `${text.length} 个字母，以 ${first} 开头`
    : `${text.length} 个字，以“${first}”开头`;
}
