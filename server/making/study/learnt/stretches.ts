import { type Reader, rolesIn } from '../../../learnt/roles';
import type { Line } from '../lines';
import { looksOf, type Piece, piecesOf, ROLES, type Seen, secondLooks } from './looks';
import { partedAt } from './partings';

export const NOTES: Reader<Seen> = {
  roles: ROLES,
  within: [],
  again: secondLooks,
  file: 'server/making/study/learnt/learnt.txt',
};

/** A stretch of a line: a name of which something is told ("N"), what is told ("F"), or neither. */
export type Stretch = {
  role: string;
  text: string;
  from: number;
  to: number;
  /** How sure it is that it begins there, where no sign says so. */
  sure: number;
};

/** With the brackets and quotes that belong to it. */
function whole(text: string, from: number, to: number) {
  const before = /[《“"「【（(]+$/.exec(text.slice(0, from))?.[0] ?? '';
  const after = /^[》”"」】）)%℃°’'!！?？]+/.exec(text.slice(to))?.[0] ?? '';
  return text.slice(from - before.length, to + after.length);
}

/** Where no sign parts a name from what is told of it, both are looked at once more, as a whole. */
function withPartings(pieces: Piece[], roles: string[]) {
  const sure = new Map<Piece | undefined, number>();
  for (let from = 0; from < roles.length; from++) {
    if (roles[from] !== 'N') continue;
    const goesOn = (at: number, role: string) =>
      roles[at] === role && pieces[at]?.line === pieces[from]?.line;
    let border = from + 1;
    while (goesOn(border, 'n')) border++;
    const between = pieces[from]?.line.text.slice(pieces[border - 1]?.to, pieces[border]?.from);
    if (!goesOn(border, 'F') || between?.trim()) continue;
    let end = border + 1;
    while (goesOn(end, 'f')) end++;
    const parted = partedAt(pieces.slice(from, end));
    for (let at = from + 1; at < end; at++) roles[at] = at < from + parted.at ? 'n' : 'f';
    roles[from + parted.at] = 'F';
    sure.set(pieces[from + parted.at], parted.sure);
  }
  return sure;
}

/** How whoever has seen many notes takes the words of each line. */
export function stretchesIn(lines: Line[]) {
  const pieces = piecesOf(lines);
  const roles = rolesIn(looksOf(pieces), NOTES);
  const sure = withPartings(pieces, roles);
  const all = new Map(lines.map((line): [Line, Stretch[]] => [line, []]));
  for (const [at, piece] of pieces.entries()) {
    const { line, from, to } = piece;
    const role = roles[at] ?? 'x';
    const own = all.get(line) ?? [];
    const last = own.at(-1);
    if (last && role === last.role.toLowerCase()) last.to = to;
    else own.push({ role: role.toUpperCase(), text: '', from, to, sure: sure.get(piece) ?? 1 });
  }
  for (const [{ text }, own] of all) for (const one of own) one.text = whole(text, one.from, one.to);
  return all;
}
