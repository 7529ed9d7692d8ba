import { type Reader, rolesIn } from '../../../learnt/roles';
import type { Line } from '../lines';
import { looksOf, piecesOf, ROLES, type Seen, secondLooks } from './looks';

export const NOTES: Reader<Seen> = {
  roles: ROLES,
  within: [],
  again: secondLooks,
  file: 'server/making/study/learnt/learnt.txt',
};

/** A stretch of a line: a name of which something is told ("N"), what is told ("F"), or neither. */
export type Stretch = { role: string; text: string; from: number; to: number };

/** With the brackets and quotes that belong to it. */
function whole(text: string, from: number, to: number) {
  const before = /[《“"「【（(]+$/.exec(text.slice(0, from))?.[0] ?? '';
  const after = /^[》”"」】）)%℃°’'!！?？]+/.exec(text.slice(to))?.[0] ?? '';
  return text.slice(from - before.length, to + after.length);
}

/** How whoever has seen many notes takes the words of each line. */
export function stretchesIn(lines: Line[]) {
  const pieces = piecesOf(lines);
  const roles = rolesIn(looksOf(pieces), NOTES);
  const all = new Map(lines.map((line): [Line, Stretch[]] => [line, []]));
  for (const [at, { line, from, to }] of pieces.entries()) {
    const role = roles[at] ?? 'x';
    const own = all.get(line) ?? [];
    const last = own.at(-1);
    if (last && role === last.role.toLowerCase()) last.to = to;
    else own.push({ role: role.toUpperCase(), text: '', from, to });
  }
  for (const [{ text }, own] of all) for (const one of own) one.text = whole(text, one.from, one.to);
  return all;
}
