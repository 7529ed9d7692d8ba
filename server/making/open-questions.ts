import type { Fact } from './study/fact';
import { isEnglish } from './study/words';

function askedFor({ name, meaning }: { name: string; meaning: string }) {
  if (isEnglish(name) !== isEnglish(meaning))
    return isEnglish(name) ? `“${name}”是什么意思？` : `“${name}”用英语怎么说？`;
  return isEnglish(meaning) ? `What is “${name}”?` : `什么是${name}？`;
}

/** What is answered in one's own words: what something is, or all that is said of it. */
export function openQuestion({ definition, items, question = '' }: Fact) {
  if (items) return { question, points: items };
  if (definition) return { question: askedFor(definition), points: [definition.meaning] };
}
