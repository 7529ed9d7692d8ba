import { readdirSync, readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { type Learnt, type Look, likeliestOf, NEUTRAL, type Reader, type Roles, rolesBy } from './roles';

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

/** The same numbers between 0 and 1 each time, in no order. */
function chances(random = 1) {
  // Their product is too large for a number, and would soon come round to the same few.
  return () => {
    random = (Math.imul(random, 1103515245) + 12345) >>> 0;
    return random / 2 ** 32;
  };
}
const inAnyOrder = <Text>(texts: Text[], next: () => number) =>
  texts
    .map((text) => ({ text, turn: next() }))
    .sort((one, other) => one.turn - other.turn)
    .map(({ text }) => text);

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
  const next = chances();
  const speak = (id: number | undefined, role: number, by: number) => {
    const place = (id ?? 0) * count + role;
    worth[place] = (worth[place] ?? 0) + by;
    sums[place] = (sums[place] ?? 0) + by * step;
  };
  const rowOf = (id = 0) => worth.subarray(id * count, (id + 1) * count);
  const means = new Float64Array(worth.length);
  for (let round = 0; round < READERS * ROUNDS; round++) {
    for (const text of inAnyOrder(texts, next)) {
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
  const rows = [...words].map(
    ([word, { id }]) => [word, means.subarray(id * count, (id + 1) * count)] as const,
  );
  return lettersFor(rows, UNIT, LEAST);
}

const lettersFor = (rows: (readonly [word: string, worths: Float64Array])[], unit: number, least: number) =>
  new Map(
    rows.flatMap(([word, worths]) => {
      const row = Array.from(worths, (one) => Math.round(one / unit));
      const letters = row.map((one) => String.fromCharCode(NEUTRAL + Math.max(-MOST, Math.min(MOST, one))));
      return row.some((one) => Math.abs(one) >= least) ? [[word, letters.join('')]] : [];
    }),
  );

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

/** So often each text is read, and so many of its looks are left out each time. */
const [TURNS, HALF] = [10, 0.5];
/** What fewer texts show tells little of others, and so does what speaks this little for anything. */
const [LEAST_OFTEN, LEAST_WORTH] = [6, 4];
/** How far a slip moves what is new, and how much likelier a letter more makes a role. */
const [STEP, LIKELIER] = [0.1, 0.1];

type Row = { worth: Float64Array; moved: Float64Array };
const sumOf = (numbers: Float64Array) => numbers.reduce((sum, one) => sum + one, 0);

/**
 * Learns how likely each look makes each role, where all roles of a text are taken together (a conditional random field).
 * Of short texts that tells more than slips alone, and also how sure it is.
 */
function learnLikely(all: Sample<Look>[], { roles }: Roles, seed: number): Learnt {
  const { length: count } = roles;
  const known = new Map<string, Row & { often: number; last?: Sample<Look> }>();
  const rowOf = (word: string, text: Sample<Look>) => {
    const row = known.get(word) ?? {
      often: 0,
      worth: new Float64Array(count),
      moved: new Float64Array(count).fill(1e-3),
    };
    if (row.last !== text) known.set(word, Object.assign(row, { often: row.often + 1, last: text }));
    return row;
  };
  const texts = all.map((text) => ({
    own: text.looks.map(({ words }) => [...new Set(words)].map((word) => rowOf(word, text))),
    // How each role follows each before it; the first follows none.
    after: text.looks.map(({ after }, at) =>
      (at ? [...roles.keys()] : [count]).map((last) => rowOf(`${after}${last}`, text)),
    ),
    right: text.roles.map((role) => roles.indexOf(role)),
  }));
  function put({ worth, moved }: Row, slips: Float64Array) {
    for (let role = 0; role < count; role++) {
      const slip = slips[role] ?? 0;
      if (Math.abs(slip) < LEAST_SLIP) continue;
      const all = (moved[role] ?? 0) + slip * slip;
      moved[role] = all;
      worth[role] = (worth[role] ?? 0) - (STEP * slip) / Math.sqrt(all);
    }
  }
  const next = chances(seed);
  for (let turn = 0; turn < TURNS; turn++)
    for (const { own, after, right } of inAnyOrder(texts, next)) {
      const seen = own.map((rows) => rows.filter(({ often }) => often >= LEAST_OFTEN && next() > HALF));
      const isFollowing = after.map(() => next() > HALF);
      const speaks = after.map((follows, at) => {
        const alone = new Float64Array(count);
        for (const { worth } of seen[at] ?? [])
          for (let role = 0; role < count; role++) alone[role] = (alone[role] ?? 0) + (worth[role] ?? 0);
        return follows.map(({ worth }) =>
          isFollowing[at] ? worth.map((one, role) => one + (alone[role] ?? 0)) : alone.slice(),
        );
      });
      for (const [at, pairs] of likelyPairs(speaks, count).entries()) {
        const slips = new Float64Array(count);
        const rightPair = pairs[at ? (right[at - 1] ?? 0) : 0];
        if (rightPair) rightPair[right[at] ?? 0] = (rightPair[right[at] ?? 0] ?? 0) - 1;
        for (const [last, pair] of pairs.entries()) {
          for (let role = 0; role < count; role++) slips[role] = (slips[role] ?? 0) + (pair[role] ?? 0);
          if (isFollowing[at]) put(after[at]?.[last] as Row, pair);
        }
        for (const row of seen[at] ?? []) put(row, slips);
      }
    }
  return lettersFor(
    [...known].map(([word, { worth }]) => [word, worth] as const),
    LIKELIER,
    LEAST_WORTH,
  );
}
const LEAST_SLIP = 1e-4;

/** How likely each role comes after each other, piece by piece, from how much speaks for that. */
function likelyPairs(speaks: Float64Array[][], count: number) {
  const share = (numbers: Float64Array) => {
    const all = sumOf(numbers);
    return numbers.map((one) => one / all);
  };
  const powers = speaks.map((rows) => {
    const most = Math.max(...rows.map((row) => Math.max(...row)));
    return rows.map((row) => row.map((one) => Math.exp(one - most)));
  });
  // All that comes before a piece, and then all that comes behind it
  let before = new Float64Array(1).fill(1);
  for (const rows of powers) {
    const roles = new Float64Array(count);
    for (const [last, row] of rows.entries()) {
      const likely = before[last] ?? 0;
      for (let role = 0; role < count; role++) {
        const both = likely * (row[role] ?? 0);
        row[role] = both;
        roles[role] = (roles[role] ?? 0) + both;
      }
    }
    before = share(roles);
  }
  let behind = before;
  for (const rows of powers.toReversed()) {
    const roles = new Float64Array(count);
    for (const row of rows)
      for (let role = 0; role < count; role++) roles[role] = (roles[role] ?? 0) + (row[role] ?? 0);
    for (const row of rows)
      for (let role = 0; role < count; role++)
        row[role] = ((row[role] ?? 0) / (roles[role] || 1)) * (behind[role] ?? 0);
    behind = Float64Array.from(rows, sumOf);
  }
  return powers;
}

/** Readers that have read in another order slip elsewhere. */
const SEEDS = [1, 2];
function meanOf(readers: Learnt[]): Learnt {
  const words = new Set(readers.flatMap((one) => [...one.keys()]));
  return new Map(
    [...words].map((word) => {
      const rows = readers.flatMap((one) => one.get(word) ?? []);
      const letters = Array.from(rows[0] ?? '', (_, role) => {
        const sum = rows.reduce((sum, row) => sum + row.charCodeAt(role) - NEUTRAL, 0);
        return String.fromCharCode(NEUTRAL + Math.round(sum / readers.length));
      });
      return [word, letters.join('')];
    }),
  );
}

function write(learnt: Learnt[], { file }: { file: string }) {
  const lines = learnt.map((one) => [...one].map(([word, letters]) => letters + word).join('\n'));
  writeFileSync(file, `${lines.join('\n\n')}\n`);
}
/** Writes down what the samples teach, where readers look it up. */
export const writeLearnt = <Seen extends Look>(all: Sample<Seen>[], reader: Reader<Seen>) =>
  write(learnFrom(all, reader), reader);
export const writeLikely = (all: Sample<Look>[], reader: Reader<Look>) =>
  write([meanOf(SEEDS.map((seed) => learnLikely(all, reader, seed)))], reader);
