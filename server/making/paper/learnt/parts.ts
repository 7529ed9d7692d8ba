import { readFileSync } from 'node:fs';
import { type Look, looksOf, secondLooks } from './looks';
import { alike, type Piece, piecesOf } from './pieces';
import { likeliest, ROLES, type Role } from './roles';

/** A stretch of a paper that plays one role; a small letter where it goes on with something earlier. */
export type Part = { role: Role; text: string; isFirst: boolean };

/**
 * For each word that tells how a piece looks, a letter for each role: the later in the alphabet, the more the word speaks
 * for it. `learn.ts` works them out from papers whose parts are marked.
 */
export type Learnt = Map<string, string>;
export const NEUTRAL = 'W'.charCodeAt(0);
const NOTHING = 'W'.repeat(ROLES.length);

export function rolesBy(learnt: Learnt, looks: Look[]): Role[] {
  const numbersOf = (row: string) => Array.from(row, (letter) => letter.charCodeAt(0) - NEUTRAL);
  const follows = new Map<string, number[]>();
  const roles = likeliest(
    looks.length,
    (at) => {
      const sum = new Int32Array(ROLES.length);
      for (const word of looks[at]?.words ?? []) {
        const row = learnt.get(word);
        for (let role = 0; row && role < sum.length; role++)
          sum[role] = (sum[role] ?? 0) + row.charCodeAt(role) - NEUTRAL;
      }
      return sum;
    },
    (at, last) => {
      const name = `${looks[at]?.after}${last}`;
      const row = follows.get(name) ?? numbersOf(learnt.get(name) ?? NOTHING);
      follows.set(name, row);
      return row;
    },
  );
  return Array.from(roles, (role) => ROLES[role] as Role);
}

function partsOf(pieces: Piece[], roles: Role[]): Part[] {
  const parts: Part[] = [];
  for (const [at, { text, isFirst }] of pieces.entries()) {
    const role = roles[at] as Role;
    const last = parts.at(-1);
    if (last && role === last.role.toLowerCase()) last.text += (isFirst ? '\n' : '') + text;
    else parts.push({ role, text, isFirst });
  }
  return parts;
}

/**
 * What is learnt stands here, a line for each word behind its letters, first for the first reading. A helper's code has no
 * place of its own: all run in the project's folder.
 */
export const LEARNT = 'server/making/paper/learnt/learnt.txt';
const readLearnt = () =>
  readFileSync(LEARNT, 'utf8')
    .split('\n\n')
    .map((lines): Learnt => {
      const rows = lines.split('\n').filter(Boolean);
      return new Map(rows.map((row) => [row.slice(ROLES.length), row.slice(0, ROLES.length)]));
    });
let learnt: Learnt[] | undefined;

/**
 * The parts of a paper, as whoever has seen many of them takes them: at first sight, and once more when it is clear how this
 * one is printed.
 */
export function partsIn(text: string): Part[] {
  learnt ??= readLearnt();
  const [first = new Map(), second = new Map()] = learnt;
  const pieces = piecesOf(alike(text));
  const looks = looksOf(pieces);
  return partsOf(pieces, rolesBy(second, secondLooks(looks, rolesBy(first, looks))));
}
