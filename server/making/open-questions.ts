import type { Fact } from './study/fact';
import { isEnglish } from './study/words';

const askedFor = ({ name, meaning }: { name: string; meaning: string }) =>
  isEnglish(name)
    ? `“${name}”是什么意思？`
    : isEnglish(meaning)
      ? `“${name}”用英语怎么说？`
      : `什么是${name}？`;

/** What is answered in one's own words: what something is, or all that is said of it. */
export function openQuestion({ definition, items, question = '' }: Fact) {
  if (items) return { question, points: items };
  if (definition?.isSure) return { question: askedFor(definition), points: [definition.meaning] };
}
