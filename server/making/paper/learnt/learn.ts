/**
 * Learns from the marked papers in `samples/` how papers are printed: `npm run learn` writes `learnt.txt`.
 *
 * A sample is a paper as somebody has it, with a mark wherever something else begins; ‹P› begins the next paper.
 *
 *   ‹H› a heading         ‹T› a text, or words, that the next questions are about   ‹Q› a question
 *   ‹O› an option         ‹A› the answer to this question                           ‹S› its words go on after that
 *   ‹R› a sign that the option in front of it is right                              ‹E› the reasons for an answer
 *   ‹K› an entry of a key that stands apart                                         ‹X› nothing of this
 */
import { readdirSync, readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { type Look, looksOf, secondLooks } from './looks';
import { LEARNT, type Learnt, NEUTRAL, rolesBy } from './parts';
import { alike, piecesOf } from './pieces';
import { likeliest, ROLES, type Role, START } from './roles';

type Sample = { looks: Look[]; roles: Role[] };

function sampleOf(marked: string): Sample & { text: string; pieces: ReturnType<typeof piecesOf> } {
  const [before = '', ...parts] = alike(marked).split(/‹([HTQOASREKX])›/);
  let text = before;
  const marks: { from: number; mark: string }[] = [];
  for (const [at, part] of parts.entries()) {
    if (at % 2 === 0)
      marks.push({ from: text.length + (/\S/.exec(parts[at + 1] ?? '')?.index ?? 0), mark: part });
    else text += part;
  }
  const pieces = piecesOf(text);
  let role: Role = 'x';
  let place = 0;
  const roles = pieces.map((_, at) => {
    let begins = '';
    for (; (marks[place]?.from ?? Infinity) < (pieces[at + 1]?.from ?? Infinity); place++)
      begins = marks[place]?.mark ?? '';
    if (begins === 'S') begins = 'q';
    const own = (begins || role) as Role;
    role = own.toLowerCase() as Role;
    return own;
  });
  return { text, pieces, roles, looks: looksOf(pieces) };
}

const SAMPLES = join(import.meta.dirname, 'samples');
export const samples = () =>
  readdirSync(SAMPLES)
    .flatMap((name) => readFileSync(join(SAMPLES, name), 'utf8').split('‹P›\n'))
    .filter((marked) => marked.trim())
    .map(sampleOf);

/** Several readers together slip less often than one. */
const [READERS, ROUNDS] = [3, 12];
/** What only one paper shows tells nothing of others. */
const LEAST_PAPERS = 3;
/** So many looks are left out each time, so that none is relied on alone. */
const LEFT_OUT = 0.3;

/** A letter holds no more than so many steps of this size, and what speaks for nothing clearly is left out. */
const [UNIT, MOST, LEAST] = [0.5, 38, 2];

/** Reads the samples again and again; each slip speaks a little for what is right, and what counts is the mean over time. */
function learn(all: Sample[]): Learnt {
  const words = new Map<string, { id: number; papers: number; last: number }>();
  const idOf = (word: string, paper: number) => {
    const known = words.get(word) ?? { id: words.size, papers: 0, last: -1 };
    if (known.last !== paper) words.set(word, { ...known, papers: known.papers + 1, last: paper });
    return known.id;
  };
  const papers = all.map(({ looks, roles }, paper) => ({
    own: looks.map((look) => look.words.map((word) => idOf(word, paper))),
    after: looks.map(({ after }) =>
      Array.from({ length: START + 1 }, (_, last) => idOf(`${after}${last}`, paper)),
    ),
    roles: roles.map((role) => ROLES.indexOf(role)),
  }));
  const isKnown = [...words.values()].map(({ papers }) => papers >= LEAST_PAPERS);
  const worth = new Float64Array(words.size * ROLES.length);
  const sums = new Float64Array(words.size * ROLES.length);
  let step = 1;
  let random = 1;
  const next = () => {
    random = (random * 1103515245 + 12345) % 2 ** 31;
    return random / 2 ** 31;
  };
  const speak = (id: number | undefined, role: number, by: number) => {
    const place = (id ?? 0) * ROLES.length + role;
    worth[place] = (worth[place] ?? 0) + by;
    sums[place] = (sums[place] ?? 0) + by * step;
  };
  const rowOf = (id = 0) => worth.subarray(id * ROLES.length, (id + 1) * ROLES.length);
  const means = new Float64Array(worth.length);
  for (let round = 0; round < READERS * ROUNDS; round++) {
    const turns = papers
      .map((paper) => ({ paper, turn: next() }))
      .sort((one, other) => one.turn - other.turn);
    for (const { paper } of turns) {
      const own = paper.own.map((ids) => ids.filter((id) => isKnown[id] && next() > LEFT_OUT));
      const speaks = (at: number) => {
        const sum = new Float64Array(ROLES.length);
        for (const id of own[at] ?? []) {
          const row = rowOf(id);
          for (let role = 0; role < row.length; role++) sum[role] = (sum[role] ?? 0) + (row[role] ?? 0);
        }
        return sum;
      };
      const found = likeliest(own.length, speaks, (at, last) => rowOf(paper.after[at]?.[last]));
      let [lastRight, lastFound]: [number, number] = [START, START];
      for (const [at, right] of paper.roles.entries()) {
        const taken = found[at] ?? 0;
        if (taken !== right)
          for (const id of own[at] ?? []) {
            speak(id, right, 1);
            speak(id, taken, -1);
          }
        if (taken !== right || lastFound !== lastRight) {
          speak(paper.after[at]?.[lastRight], right, 1);
          speak(paper.after[at]?.[lastFound], taken, -1);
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
      const row = Array.from(means.subarray(id * ROLES.length, (id + 1) * ROLES.length), (one) =>
        Math.round(one / UNIT),
      );
      const letters = row.map((one) => String.fromCharCode(NEUTRAL + Math.max(-MOST, Math.min(MOST, one))));
      return row.some((one) => Math.abs(one) >= LEAST) ? [[word, letters.join('')]] : [];
    }),
  );
}

/** What a first reading takes a sample for, by what was learnt from others. */
const PARTS = 5;

export function learnFrom(all: Sample[]) {
  const first = learn(all);
  const again = Array.from({ length: PARTS }, (_, part) => {
    const others = learn(all.filter((_, place) => place % PARTS !== part));
    return all
      .filter((_, place) => place % PARTS === part)
      .map(({ looks, roles }) => ({ roles, looks: secondLooks(looks, rolesBy(others, looks)) }));
  });
  return [first, learn(again.flat())];
}

if (process.argv[1]?.endsWith('learn.ts')) {
  const both = learnFrom(samples());
  const lines = both.map((learnt) => [...learnt].map(([word, letters]) => letters + word).join('\n'));
  writeFileSync(LEARNT, `${lines.join('\n\n')}\n`);
}
