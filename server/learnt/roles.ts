import { readFileSync } from 'node:fs';

/** What can be seen of a piece of text and around it, each in a word, and how it follows the piece before. */
export type Look = { words: string[]; after: string };
/** Which of some steps a size reaches, so that those that hardly differ look alike. */
export const stepOf = (value: number, steps: number[]) => steps.findIndex((step) => value <= step);

/** Each piece of a text plays a role: a capital letter where something begins, the small one where it goes on. */
export type Roles = {
  roles: string[];
  /** Some go on after others that stand within them, as the words of a question after a gap: "Aq". */
  within: string[];
  /** What was learnt stands here. A helper's code has no place of its own: all run in the project's folder. */
  file: string;
};
export const rolesOf = (letters: string) => [...letters].flatMap((one) => [one, one.toLowerCase()]);

const mayFollow = ({ roles, within }: Roles, last: number, next: number) => {
  const role = roles[next] ?? '';
  const before = (roles[last] ?? '').toUpperCase();
  return role === role.toUpperCase() || last === next || last === next - 1 || within.includes(before + role);
};

/** The roles of all pieces that are likeliest together, as numbers. */
type Likeliest = (
  size: number,
  /** How much a piece speaks for each role, and how much the role before it does. */
  speaks: (at: number) => ArrayLike<number>,
  follows: (at: number, last: number) => ArrayLike<number>,
) => {
  found: Uint8Array;
  /** How sure each is: how much less speaks for the likeliest roles of all pieces where this one plays another. */
  sureties: () => Float64Array;
};

export function likeliestOf(reader: Roles): Likeliest {
  const { length: count } = reader.roles;
  const following = Array.from({ length: count + 1 }, (_, last) =>
    reader.roles.flatMap((_, next) => (mayFollow(reader, last, next) ? next : [])),
  );
  return (size, speaks, follows) => {
    const before: Uint8Array[] = [];
    const owns: ArrayLike<number>[] = [];
    let worth = new Float64Array(count + 1).fill(-Infinity);
    // Stands for what comes before the first piece.
    worth[count] = 0;
    const worths: Float64Array[] = [];
    for (let at = 0; at < size; at++) {
      const next = new Float64Array(count + 1).fill(-Infinity);
      const from = new Uint8Array(count);
      const own = speaks(at);
      for (const [last, followers] of following.entries()) {
        const so = worth[last] ?? 0;
        if (so === -Infinity) continue;
        const row = follows(at, last);
        for (const role of followers) {
          const sum = so + (own[role] ?? 0) + (row[role] ?? 0);
          if (sum <= (next[role] ?? 0)) continue;
          next[role] = sum;
          from[role] = last;
        }
      }
      before.push(from);
      owns.push(own);
      worths.push(next);
      worth = next;
    }
    const found = new Uint8Array(size);
    const most = Math.max(...worth.subarray(0, count));
    let role = worth.indexOf(most);
    for (let at = size - 1; at >= 0; at--) {
      found[at] = role;
      role = before[at]?.[role] ?? 0;
    }
    function sureties() {
      const ahead = new Float64Array(size);
      // The most that may speak for all behind a piece, for each role that it plays.
      let behind = new Float64Array(count + 1);
      for (let at = size - 1; at >= 0; at--) {
        const others = behind.map((so, role) =>
          role === found[at] ? -Infinity : so + (worths[at]?.[role] ?? 0),
        );
        ahead[at] = most - Math.max(...others);
        const earlier = new Float64Array(count + 1).fill(-Infinity);
        for (const [last, followers] of following.entries()) {
          const row = follows(at, last);
          for (const role of followers) {
            const sum = (behind[role] ?? 0) + (owns[at]?.[role] ?? 0) + (row[role] ?? 0);
            if (sum > (earlier[last] ?? 0)) earlier[last] = sum;
          }
        }
        behind = earlier;
      }
      return ahead;
    }
    return { found, sureties };
  };
}

/** For each word that tells how a piece looks, a letter for each role: the later in the alphabet, the more it speaks for it. */
export type Learnt = Map<string, string>;
export const NEUTRAL = 'W'.charCodeAt(0);

/** How much all that is seen of a piece speaks for each role. */
function speaksFor(learnt: Learnt, { words }: Look, count: number) {
  const sum = new Int32Array(count);
  for (const word of words) {
    const row = learnt.get(word);
    for (let role = 0; row && role < count; role++)
      sum[role] = (sum[role] ?? 0) + row.charCodeAt(role) - NEUTRAL;
  }
  return sum;
}

/** `favoured`: how much more than what is seen speaks for a role. */
function rolesBy(learnt: Learnt, looks: Look[], reader: Roles, favoured: Record<string, number> = {}) {
  const { length: count } = reader.roles;
  const nothing = 'W'.repeat(count);
  const numbersOf = (word: string) =>
    Array.from(learnt.get(word) ?? nothing, (letter) => letter.charCodeAt(0) - NEUTRAL);
  // How each role follows each other, where pieces follow in the same way
  const known = new Map<string, number[][]>();
  const followsAt = looks.map(({ after }) => {
    const rows =
      known.get(after) ?? Array.from({ length: count + 1 }, (_, last) => numbersOf(`${after}${last}`));
    known.set(after, rows);
    return rows;
  });
  const { found, sureties } = likeliestOf(reader)(
    looks.length,
    (at) =>
      speaksFor(learnt, looks[at] as Look, count).map(
        (worth, role) => worth + (favoured[reader.roles[role] ?? ''] ?? 0),
      ),
    (at, last) => followsAt[at]?.[last] ?? [],
  );
  return { roles: Array.from(found, (role) => reader.roles[role] ?? ''), sureties };
}

const known = new Map<string, Learnt>();
/** A line for each word behind its letters. */
function learntOf({ file, roles }: Roles) {
  const rows = known.has(file) ? [] : readFileSync(file, 'utf8').split('\n').filter(Boolean);
  const learnt =
    known.get(file) ?? new Map(rows.map((row) => [row.slice(roles.length), row.slice(0, roles.length)]));
  known.set(file, learnt);
  return learnt;
}

/** The roles of pieces, as whoever has seen many such texts takes them. */
export const rolesIn = (looks: Look[], reader: Roles, favoured?: Record<string, number>) =>
  rolesBy(learntOf(reader), looks, reader, favoured).roles;
/** The same, with how sure each is. */
export function surelyIn(looks: Look[], reader: Roles) {
  const { roles, sureties } = rolesBy(learntOf(reader), looks, reader);
  return { roles, sureties: sureties() };
}
/** What a text of one piece may be, the likeliest first, with how much it speaks for that. */
export function likeliestIn(look: Look, reader: Roles) {
  const learnt = learntOf(reader);
  const worths = speaksFor(learnt, look, reader.roles.length);
  return reader.roles
    .map((role, place) => ({ role, worth: worths[place] ?? 0 }))
    .sort((one, other) => other.worth - one.worth);
}
