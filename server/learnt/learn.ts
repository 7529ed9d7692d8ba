import { readdirSync, readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { type Learnt, type Look, likeliestOf, NEUTRAL, type Reader, rolesBy } from './roles';

/** A text whose pieces have the roles that somebody marked. */
export type Sample<Seen extends Look> = { looks: Seen[]; roles: string[] };

/** The marked texts in a folder; ‹P› begins the next. */
export const markedIn = (folder: string) =>
  readdirSync(folder)
    .flatMap((name) => readFileSync(join(folder, name), 'utf8').split('‹P›\n'))
    .filter((marked) => marked.trim());

type Mark = { from: number; mark: string };

/** A marked text without its marks, and where the words of each begin. */
export function marksIn(marked: string) {
  const [before = '', ...parts] = marked.split(/‹([A-Za-z])›/);
  let text = before;
  const marks: Mark[] = [];
  for (const [at, part] of parts.entries()) {
    if (at % 2 === 0)
      marks.push({ from: text.length + (/\S/.exec(parts[at + 1] ?? '')?.index ?? 0), mark: part });
    else text += part;
  }
  return { text, marks };
}

/** The role of each piece, which begins `from` there: what is marked last in it, or what went on before it. */
export function rolesMarked(pieces: { from: number }[], marks: Mark[]) {
  let role = 'x';
  let place = 0;
  return pieces.map((_, at) => {
    let own = role;
    for (; (marks[place]?.from ?? Infinity) < (pieces[at + 1]?.from ?? Infinity); place++)
      own = marks[place]?.mark ?? own;
    role = own.toLowerCase();
    return own;
  });
}

/** Several readers together slip less often than one. */
const [READERS, ROUNDS] = [3, 12];
/** What only one text shows tells nothing of others. */
const LEAST_TEXTS = 3;
/** So many looks are left out each time, so that none is relied on alone. */
const LEFT_OUT = 0.3;

/** A letter holds no more than so many steps of this size, and what speaks for nothing clearly is left out. */
const [UNIT, MOST, LEAST] = [0.5, 38, 5];

/** Reads the samples again and again; each slip speaks a little for what is right, and what counts is the mean over time. */
function learn<Seen extends Look>(all: Sample<Seen>[], reader: Reader<Seen>): Learnt {
  const { length: count } = reader.roles;
  const likeliest = likeliestOf(reader);
  const words = new Map<string, { id: number; texts: number; last: number }>();
  const idOf = (word: string, text: number) => {
    const known = words.get(word) ?? { id: words.size, texts: 0, last: -1 };
    if (known.last !== text) words.set(word, { ...known, texts: known.texts + 1, last: text });
    return known.id;
  };
  const texts = all.map(({ looks, roles }, text) => ({
    own: looks.map((look) => look.words.map((word) => idOf(word, text))),
    after: looks.map(({ after }) =>
      Array.from({ length: count + 1 }, (_, last) => idOf(`${after}${last}`, text)),
    ),
    roles: roles.map((role) => reader.roles.indexOf(role)),
  }));
  const isKnown = [...words.values()].map(({ texts }) => texts >= LEAST_TEXTS);
  const worth = new Float64Array(words.size * count);
  const sums = new Float64Array(words.size * count);
  let step = 1;
  let random = 1;
  // Their product is too large for a number, and would soon come round to the same few.
  const next = () => {
    random = (Math.imul(random, 1103515245) + 12345) >>> 0;
    return random / 2 ** 32;
  };
  const speak = (id: number | undefined, role: number, by: number) => {
    const place = (id ?? 0) * count + role;
    worth[place] = (worth[place] ?? 0) + by;
    sums[place] = (sums[place] ?? 0) + by * step;
  };
  const rowOf = (id = 0) => worth.subarray(id * count, (id + 1) * count);
  const means = new Float64Array(worth.length);
  for (let round = 0; round < READERS * ROUNDS; round++) {
    const turns = texts.map((text) => ({ text, turn: next() })).sort((one, other) => one.turn - other.turn);
    for (const { text } of turns) {
      const own = text.own.map((ids) => ids.filter((id) => isKnown[id] && next() > LEFT_OUT));
      const speaks = (at: number) => {
        const sum = new Float64Array(count);
        for (const id of own[at] ?? []) {
          const row = rowOf(id);
          for (let role = 0; role < count; role++) sum[role] = (sum[role] ?? 0) + (row[role] ?? 0);
        }
        return sum;
      };
      const found = likeliest(own.length, speaks, (at, last) => rowOf(text.after[at]?.[last]));
      let [lastRight, lastFound] = [count, count];
      for (const [at, right] of text.roles.entries()) {
        const taken = found[at] ?? 0;
        if (taken !== right)
          for (const id of own[at] ?? []) {
            speak(id, right, 1);
            speak(id, taken, -1);
          }
        if (taken !== right || lastFound !== lastRight) {
          speak(text.after[at]?.[lastRight], right, 1);
          speak(text.after[at]?.[lastFound], taken, -1);
        }
        [lastRight, lastFound] = [right, taken];
      }
      step++;
    }
    if ((round + 1) % ROUNDS) continue;
    for (const [place, one] of worth.entries())
      means[place] = (means[place] ?? 0) + (one - (sums[place] ?? 0) / step) / READERS;
    for (const numbers of [worth, sums]) numbers.fill(0);
    step = 1;
  }
  return new Map(
    [...words].flatMap(([word, { id }]) => {
      const row = Array.from(means.subarray(id * count, (id + 1) * count), (one) => Math.round(one / UNIT));
      const letters = row.map((one) => String.fromCharCode(NEUTRAL + Math.max(-MOST, Math.min(MOST, one))));
      return row.some((one) => Math.abs(one) >= LEAST) ? [[word, letters.join('')]] : [];
    }),
  );
}

/** What a first look takes a sample for, by what was learnt from others. */
const PARTS = 5;

function learnFrom<Seen extends Look>(all: Sample<Seen>[], reader: Reader<Seen>) {
  const first = learn(all, reader);
  const { again: lookAgain } = reader;
  if (!lookAgain) return [first];
  const again = Array.from({ length: PARTS }, (_, part) => {
    const others = learn(
      all.filter((_, place) => place % PARTS !== part),
      reader,
    );
    return all
      .filter((_, place) => place % PARTS === part)
      .map(({ looks, roles }) => ({
        roles,
        looks: lookAgain(looks, rolesBy(others, looks, reader)),
      }));
  });
  return [first, learn(again.flat(), reader)];
}

/** Writes down what the samples teach, where readers look it up. */
export function writeLearnt<Seen extends Look>(all: Sample<Seen>[], reader: Reader<Seen>) {
  const both = learnFrom(all, reader);
  const lines = both.map((learnt) => [...learnt].map(([word, letters]) => letters + word).join('\n'));
  writeFileSync(reader.file, `${lines.join('\n\n')}\n`);
}
