/** Each sort of question, with some of the ways in which learners ask it. */
export type Examples = Map<string, string[]>;
/** What a question may be, the likeliest first; all of them add up to 1. */
export type Likely = { sort: string; surety: number }[];
/** What a text has in it, and how much each tells. */
export type Features = Map<string, number>;

const FIRST_STEP = 0.6;
const SLOWER = 0.1;
const LENGTH = 3;
/** In each round a text lacks another part of it, so that it is known by all that it has, not by one word. */
const ROUNDS = 5;
/** Whatever is as sure needs no further lesson. */
const KNOWN = 0.9;
/** How much is believed of what was learnt by mistakes, and of how often something stands in each sort. */
const [TRIED, COUNTED] = [0.6, 0.2];

function addTo(sums: Float32Array, others: Float32Array, times: number) {
  for (let place = 0; place < sums.length; place++)
    sums[place] = (sums[place] ?? 0) + times * (others[place] ?? 0);
}

/**
 * Learns from examples what tells of which sort, and judges other texts by it: by logistic regression, which knows best
 * what is like the examples, and by counting (naive Bayes), which knows more of what isn't.
 */
export function learnt(examples: Examples, featuresOf: (text: string) => Features) {
  const sorts = [...examples.keys()];
  const texts = [...examples.values()].flatMap((texts, right) =>
    texts.map((text, place) => ({ right, place, features: featuresOf(text) })),
  );
  // By itself, so that what judges doesn't keep all texts.
  const { length } = texts;
  const times = new Map<string, number>();
  for (const { features } of texts)
    for (const feature of features.keys()) times.set(feature, (times.get(feature) ?? 0) + 1);
  /** For each feature, how much it speaks for each sort. */
  const weights = new Map([...times.keys()].map((feature) => [feature, new Float32Array(sorts.length)]));

  /** What is in every other text tells little, and a long text as much as a short one. */
  function tellingOf(features: Features) {
    const much = [...features].map(
      ([feature, much]) => [feature, much * Math.log((length + 1) / (times.get(feature) ?? 1))] as const,
    );
    const share = LENGTH / Math.hypot(...much.map(([, much]) => much));
    return much.flatMap(([feature, much]) => {
      const known = weights.get(feature);
      return known ? [{ known, much: much * share }] : [];
    });
  }
  /** In plain loops, since it is asked some ten thousand times. */
  function judge(features: ReturnType<typeof tellingOf>) {
    const scores = new Float32Array(sorts.length);
    for (const { known, much } of features) addTo(scores, known, much);
    const most = Math.max(...scores);
    let all = 0;
    for (let sort = 0; sort < scores.length; sort++) {
      const power = Math.exp((scores[sort] ?? 0) - most);
      scores[sort] = power;
      all += power;
    }
    for (let sort = 0; sort < scores.length; sort++) scores[sort] = (scores[sort] ?? 0) / all;
    return scores;
  }

  // One of each sort in turn, so that none is learnt last.
  const lessons = texts
    .sort((one, other) => one.place - other.place)
    .map(({ right, features }) => ({ right, features: tellingOf(features) }));
  for (let round = 0; round < ROUNDS; round++) {
    const step = FIRST_STEP / (1 + SLOWER * round);
    for (const { right, features } of lessons) {
      const left = features.filter((_, place) => (place + round) % ROUNDS);
      const wrong = judge(left);
      const surety = wrong[right] ?? 0;
      if (surety > KNOWN) continue;
      wrong[right] = surety - 1;
      for (const { known, much } of left) addTo(known, wrong, -step * much);
    }
  }

  const counts = new Map([...weights.values()].map((known) => [known, new Float32Array(sorts.length)]));
  const told = new Float32Array(sorts.length);
  for (const { right, features } of lessons)
    for (const { known, much } of features) {
      const count = counts.get(known);
      if (count) count[right] = (count[right] ?? 0) + much;
      told[right] = (told[right] ?? 0) + much;
    }
  /** What a sort would have if all were alike, so that nothing is impossible. */
  const shareOf = (all: Float32Array) => all.reduce((sum, one) => sum + one, 0) / sorts.length;
  const usual = shareOf(told);
  for (const [known, count] of counts) {
    const alike = shareOf(count);
    for (const [sort, much] of count.entries())
      known[sort] =
        TRIED * (known[sort] ?? 0) + COUNTED * Math.log((much + alike) / ((told[sort] ?? 0) + usual));
  }

  return (text: string): Likely => {
    const sureties = judge(tellingOf(featuresOf(text)));
    return sorts
      .map((sort, place) => ({ sort, surety: sureties[place] ?? 0 }))
      .sort((one, other) => other.surety - one.surety);
  };
}
