import { learningTips } from './learning-tips';

/** Something of the learner's that a question may be about. */
export type Known = { title: string; text: string };

/** What has fewer neighbouring letters in common with a question is about something else. */
const LEAST_SHARED = 3;
const SAYS_NOTHING = /[的了是在和与有什么哪下列关于说法正确错误\s\p{P}\da-z]/giu;

/** What the learner's own texts say of something, the closest first, each once. */
export function sentencesOn(asked: string, known: Known[]) {
  const pairs = pairsIn(asked.replace(SAYS_NOTHING, ''));
  if (!pairs.size) return [];
  // A short phrase has few, and words of asking among them.
  const least = Math.min(LEAST_SHARED, Math.ceil(pairs.size * 0.6));
  const found = known
    .flatMap(({ title, text }) =>
      text.split(/(?<=[。！？；])|\n/).map((sentence) => ({
        title,
        // A sentence may begin or end in the middle of what is emphasised.
        sentence: sentence.replace(/^[-*#>\s]+|\*\*|__/g, '').trim(),
        shared: inCommon(sentence.replace(SAYS_NOTHING, ''), pairs),
      })),
    )
    .filter(({ shared }) => shared >= least)
    .sort((one, other) => other.shared - one.shared);
  return [...new Map(found.map((one) => [one.sentence, one])).values()];
}

/** What there is to say about a topic: what the learner's texts tell, else how to learn it. */
export function linesOn(topic: string, known: Known[]) {
  const found = sentencesOn(topic, known).slice(0, 12);
  return found.length
    ? found.map(({ sentence, title }) => `${sentence}（《${title}》）`)
    : learningTips(topic).facts.map(({ text }) => text);
}

/** The neighbouring letters of a text, two by two. */
export function pairsIn(text?: string | null) {
  const letters = [...(text ?? '')];
  return new Set(letters.slice(1).map((letter, place) => letters[place] + letter));
}

export const inCommon = (sentence: string, pairs: Set<string>) =>
  [...pairsIn(sentence)].filter((pair) => pairs.has(pair)).length;
