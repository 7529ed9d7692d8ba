/**
 * What a piece of a paper is: a heading, a text that questions are about, a question, an option, an answer, the sign of a
 * right option, the reasons for an answer, an entry of a key, or nothing of this. A small letter goes on with what came
 * before.
 */
export const ROLES = [
  'H',
  'h',
  'T',
  't',
  'Q',
  'q',
  'O',
  'o',
  'A',
  'a',
  'R',
  'r',
  'E',
  'e',
  'K',
  'k',
  'X',
  'x',
] as const;
export type Role = (typeof ROLES)[number];

const COUNT = ROLES.length;
/** Stands for what comes before the first piece. */
export const START = COUNT;

/** Each goes on only with its own, and the words of a question or an option also after an answer within them. */
const mayFollow = (last: number, next: number) => {
  const role = ROLES[next] ?? '';
  const isWithin = /[qo]/.test(role) && /[AaRr]/.test(ROLES[last] ?? '');
  return role === role.toUpperCase() || last === next || last === next - 1 || isWithin;
};
const FOLLOWING = Array.from({ length: COUNT + 1 }, (_, last) =>
  ROLES.flatMap((_, next) => (mayFollow(last, next) ? next : [])),
);

/**
 * The roles of all pieces that are likeliest together, as numbers: `speaks` tells how much a piece speaks for each role,
 * and `follows` how much the role before it does.
 */
export function likeliest(
  size: number,
  speaks: (at: number) => ArrayLike<number>,
  follows: (at: number, last: number) => ArrayLike<number>,
) {
  const before: Uint8Array[] = [];
  let worth = new Float64Array(COUNT + 1).fill(-Infinity);
  worth[START] = 0;
  for (let at = 0; at < size; at++) {
    const next = new Float64Array(COUNT + 1).fill(-Infinity);
    const from = new Uint8Array(COUNT);
    const own = speaks(at);
    for (const [last, followers] of FOLLOWING.entries()) {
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
    worth = next;
  }
  const roles = new Uint8Array(size);
  let role = worth.indexOf(Math.max(...worth.subarray(0, COUNT)));
  for (let at = size - 1; at >= 0; at--) {
    roles[at] = role;
    role = before[at]?.[role] ?? 0;
  }
  return roles;
}
