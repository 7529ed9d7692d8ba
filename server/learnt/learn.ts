import { fork } from 'node:child_process';
import { readdirSync, readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { type Learnt, type Look, NEUTRAL, type Roles } from './roles';

/** A text whose pieces have the roles that somebody marked. */
export type Sample = { looks: Look[]; roles: string[] };
/** One after the other, since all at once would fill the memory. */
export function* samplesOf<Text>(texts: Text[], sampleOf: (text: Text) => Sample) {
  for (const text of texts) yield sampleOf(text);
}

/** The marked texts in a folder; ‹P› begins the next. */
export const markedIn = (folder: string) =>
  readdirSync(folder)
    .sort()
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

/**
 * The role of each piece, which begins `from` there: what is marked last in it, or what went on before it. Where it ends is
 * told if something may stand between it and the next, whose marks are for nothing.
 */
export function rolesMarked(pieces: { from: number; to?: number }[], marks: Mark[]) {
  let role = 'x';
  let place = 0;
  return pieces.map((_, at) => {
    let own = role;
    for (; (marks[place]?.from ?? Infinity) < (pieces[at + 1]?.from ?? Infinity); place++)
      if ((marks[place]?.from ?? 0) < (pieces[at]?.to ?? Infinity)) own = marks[place]?.mark ?? own;
    role = own.toLowerCase();
    return own;
  });
}

/** A letter holds no more than so many steps. */
const MOST = 38;

/** The same numbers between 0 and 1 each time, in no order. */
export function chances(random = 1) {
  // Their product is too large for a number, and would soon come round to the same few.
  return () => {
    random = (Math.imul(random, 1103515245) + 12345) >>> 0;
    return random / 2 ** 32;
  };
}
export const inAnyOrder = <Text>(texts: Text[], next: () => number) =>
  texts
    .map((text) => ({ text, turn: next() }))
    .sort((one, other) => one.turn - other.turn)
    .map(({ text }) => text);

const lettersFor = (rows: (readonly [word: string, worths: Float64Array])[], unit: number, least: number) =>
  new Map(
    rows.flatMap(([word, worths]) => {
      const row = Array.from(worths, (one) => Math.round(one / unit));
      const letters = row.map((one) => String.fromCharCode(NEUTRAL + Math.max(-MOST, Math.min(MOST, one))));
      return row.some((one) => Math.abs(one) >= least) ? [[word, letters.join('')]] : [];
    }),
  );

/** So often each text is read, and so many of its looks are left out each time. */
const [TURNS, HALF] = [10, 0.5];
/** What fewer texts show tells little of others, and so does what speaks this little for anything. */
const [LEAST_OFTEN, LEAST_WORTH] = [6, 4];
/** How far a slip moves what is new, and how much likelier a letter more makes a role. */
const [STEP, LIKELIER] = [0.1, 0.1];

/** Stands for a word while words are counted. To keep all of them would fill the memory: most occur once. */
function hashOf(word: string) {
  let hash = 2166136261;
  for (let at = 0; at < word.length; at++) hash = Math.imul(hash ^ word.charCodeAt(at), 16777619);
  return hash >>> 0;
}
/** So many words are told apart where they are counted. */
const COUNTED = 2 ** 25;

/** The samples in numbers, and the word that each stands for: those that occur in several texts. */
function inNumbers(all: Iterable<Sample>, roles: string[]) {
  const words: string[] = [];
  const numbers = new Map<number, number>();
  const numberOf = (word: string, hash = hashOf(word)) => {
    const number = numbers.get(hash) ?? words.length;
    if (number === words.length) words.push(word);
    numbers.set(hash, number);
    return number;
  };
  const [often, last] = [new Uint8Array(COUNTED), new Uint16Array(COUNTED)];
  const hashesIn = ({ words }: Look, text: number) =>
    Uint32Array.from(new Set(words), (word) => {
      const hash = hashOf(word);
      const place = hash % COUNTED;
      if (last[place] !== text && (often[place] ?? 0) < LEAST_OFTEN) often[place] = (often[place] ?? 0) + 1;
      last[place] = text;
      if (often[place] === LEAST_OFTEN) numberOf(word, hash);
      return hash;
    });
  const follows = new Map<string, number[]>();
  const texts: { own: Uint32Array[]; after: number[][]; right: number[] }[] = [];
  for (const { looks, roles: right } of all) {
    // 0 is none.
    const text = (texts.length % (2 ** 16 - 1)) + 1;
    texts.push({
      own: looks.map((look) => hashesIn(look, text)),
      // How each role follows each before it; the first follows none.
      after: looks.map(({ after }, at) => {
        const key = at ? after : `${after}${roles.length}`;
        const known =
          follows.get(key) ?? (at ? roles.map((_, role) => numberOf(`${after}${role}`)) : [numberOf(key)]);
        follows.set(key, known);
        return known;
      }),
      right: right.map((role) => roles.indexOf(role)),
    });
  }
  for (const text of texts)
    text.own = text.own.map((hashes) =>
      hashes.filter((hash) => numbers.has(hash)).map((hash) => numbers.get(hash) ?? 0),
    );
  return { texts, words };
}

/**
 * Learns how likely each look makes each role, where all roles of a text are taken together (a conditional random field).
 * That tells more than slips alone, and also how sure it is.
 */
function learnLikely(all: Iterable<Sample>, { roles }: Roles, seed: number): Learnt {
  const { length: count } = roles;
  const { texts, words } = inNumbers(all, roles);
  const worth = new Float64Array(words.length * count);
  const moved = new Float64Array(words.length * count).fill(1e-3);
  function put(id: number, slips: Float64Array) {
    for (let role = 0, at = id * count; role < count; role++, at++) {
      const slip = slips[role] ?? 0;
      if (Math.abs(slip) < LEAST_SLIP) continue;
      const all = (moved[at] ?? 0) + slip * slip;
      moved[at] = all;
      worth[at] = (worth[at] ?? 0) - (STEP * slip) / Math.sqrt(all);
    }
  }
  function add(id: number, sum: Float64Array) {
    for (let role = 0, at = id * count; role < count; role++, at++)
      sum[role] = (sum[role] ?? 0) + (worth[at] ?? 0);
    return sum;
  }
  const next = chances(seed);
  for (let turn = 0; turn < TURNS; turn++)
    for (const { own, after, right } of inAnyOrder(texts, next)) {
      const seen = own.map((ids) => ids.filter(() => next() > HALF));
      const isFollowing = after.map(() => next() > HALF);
      const speaks = after.map((follows, at) => {
        const alone = new Float64Array(count);
        for (const id of seen[at] ?? []) add(id, alone);
        return follows.map((id) => (isFollowing[at] ? add(id, alone.slice()) : alone.slice()));
      });
      for (const [at, pairs] of likelyPairs(speaks, count).entries()) {
        const slips = new Float64Array(count);
        const rightPair = pairs[at ? (right[at - 1] ?? 0) : 0];
        if (rightPair) rightPair[right[at] ?? 0] = (rightPair[right[at] ?? 0] ?? 0) - 1;
        for (const [last, pair] of pairs.entries()) {
          for (let role = 0; role < count; role++) slips[role] = (slips[role] ?? 0) + (pair[role] ?? 0);
          if (isFollowing[at]) put(after[at]?.[last] ?? 0, pair);
        }
        for (const id of seen[at] ?? []) put(id, slips);
      }
    }
  const rows = words.map((word, id) => [word, worth.subarray(id * count, (id + 1) * count)] as const);
  return lettersFor(rows, LIKELIER, LEAST_WORTH);
}
const LEAST_SLIP = 1e-4;

/** How likely each role comes after each other, piece by piece, from how much speaks for that. */
function likelyPairs(speaks: Float64Array[][], count: number) {
  // All that comes before a piece, and then all that comes behind it
  let before = new Float64Array(1).fill(1);
  for (const rows of speaks) {
    let most = -Infinity;
    for (const row of rows) for (let role = 0; role < count; role++) most = Math.max(most, row[role] ?? 0);
    const roles = new Float64Array(count);
    let all = 0;
    for (const [last, row] of rows.entries()) {
      const likely = before[last] ?? 0;
      for (let role = 0; role < count; role++) {
        const both = likely * Math.exp((row[role] ?? 0) - most);
        row[role] = both;
        roles[role] = (roles[role] ?? 0) + both;
        all += both;
      }
    }
    for (let role = 0; role < count; role++) roles[role] = (roles[role] ?? 0) / all;
    before = roles;
  }
  let behind = before;
  for (const rows of speaks.toReversed()) {
    const roles = new Float64Array(count);
    for (const row of rows)
      for (let role = 0; role < count; role++) roles[role] = (roles[role] ?? 0) + (row[role] ?? 0);
    const shares = behind.map((likely, role) => likely / (roles[role] || 1));
    behind = new Float64Array(rows.length);
    for (const [last, row] of rows.entries()) {
      let sum = 0;
      for (let role = 0; role < count; role++) sum += row[role] = (row[role] ?? 0) * (shares[role] ?? 0);
      behind[last] = sum;
    }
  }
  return speaks;
}

/** Readers that have read in another order slip elsewhere. */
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

/** Each of the readers learns in a process of its own, which is this one once more. */
const learntBeside = (file: string, seed: number) =>
  new Promise<Learnt>((done, fail) => {
    const child = fork(process.argv[1] ?? '', { env: { ...process.env, LEARNS: `${seed} ${file}` } });
    child.on('message', (learnt) => done(new Map(learnt as [string, string][])));
    child.on('exit', (code, signal) => code !== 0 && fail(new Error(`${file}: ${code ?? signal}`)));
  });

/** Writes down what the samples teach, where readers look it up; the more `times`, the steadier it is, and the longer it takes. */
export async function writeLikely(all: Iterable<Sample>, reader: Roles, times = 2) {
  const [seed, file] = process.env.LEARNS?.split(' ') ?? [];
  if (file === reader.file) process.send?.([...learnLikely(all, reader, Number(seed))]);
  if (file) return;
  const readers = Array.from({ length: times }, (_, place) => learntBeside(reader.file, place + 1));
  const learnt = meanOf(await Promise.all(readers));
  // Each has a line, and would be torn where it holds a line's end.
  const whole = [...learnt].filter(([word]) => !word.includes('\n'));
  writeFileSync(reader.file, whole.map(([word, letters]) => `${letters}${word}\n`).join(''));
}
