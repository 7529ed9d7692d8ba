/** Something of the learner's that a question may be about. */
export type Known = { title: string; text: string };

/** What has fewer neighbouring letters in common with a question is about something else. */
const LEAST_SHARED = 3;
const SAYS_NOTHING = /[的了是在和与有什么哪下列关于说法正确错误\s\p{P}\da-z]/giu;

/** What a question shares with texts that speak of the same. */
function likenessTo(asked: string) {
  const pairs = pairsIn(asked.replace(SAYS_NOTHING, ''));
  // A short phrase has few, and words of asking among them.
  const least = Math.max(1, Math.min(LEAST_SHARED, Math.ceil(pairs.size * 0.6)));
  return { least, sharedBy: (text: string) => inCommon(text.replace(SAYS_NOTHING, ''), pairs) };
}

export function tellsOf(topic: string, text: string) {
  const { least, sharedBy } = likenessTo(topic);
  return text.includes(topic) || sharedBy(text) >= least;
}

/** What the learner's own texts say of something, the closest first, each once. */
export function sentencesOn(asked: string, known: Known[]) {
  const { least, sharedBy } = likenessTo(asked);
  const found = known
    .flatMap(({ title, text }) =>
      text.split(/(?<=[。！？；])|\n/).map((sentence) => ({
        title,
        // A sentence may begin or end in the middle of what is emphasised.
        sentence: sentence.replace(/^[-*#>\s]+|\*\*|__/g, '').trim(),
        shared: sharedBy(sentence),
      })),
    )
    .filter(({ shared }) => shared >= least)
    .sort((one, other) => other.shared - one.shared);
  return [...new Map(found.map((one) => [one.sentence, one])).values()];
}

/** Why nothing is made of a topic that none of the learner's texts tells of. */
export const untold = (topic: string) => `你的资料里还没有讲到「${topic}」，先把讲它的资料放进资料库`;

/** The neighbouring letters of a text, two by two. */
export function pairsIn(text?: string | null) {
  const letters = [...(text ?? '')];
  return new Set(letters.slice(1).map((letter, place) => letters[place] + letter));
}

export const inCommon = (sentence: string, pairs: Set<string>) =>
  [...pairsIn(sentence)].filter((pair) => pairs.has(pair)).length;
