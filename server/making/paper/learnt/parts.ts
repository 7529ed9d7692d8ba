import { rolesIn } from '../../../learnt/roles';
import { isPageNumber } from '../columns';
import { alike, withoutTables } from '../lines';
import { type Look, looksOf, ROLES, secondLooks } from './looks';
import { type Piece, piecesOf } from './pieces';

/** A stretch of a paper that plays one role; a small letter where it goes on with something earlier. */
export type Part = Pick<Piece, 'text' | 'isFirst' | 'isApart'> & { role: string };

export const PAPERS = {
  roles: ROLES,
  // Answers and ticks stand within the words of a question or an option.
  within: ['Aq', 'Ao', 'Rq', 'Ro'],
  again: secondLooks,
  file: 'server/making/paper/learnt/learnt.txt',
};

export function partsOf(pieces: Piece[], roles: string[]): Part[] {
  const parts: Part[] = [];
  for (const [at, { text, isFirst, isApart }] of pieces.entries()) {
    const role = roles[at] ?? '';
    const last = parts.at(-1);
    if (last && role === last.role.toLowerCase()) last.text += (isFirst ? '\n' : '') + text;
    else parts.push({ role, text, isFirst, isApart });
  }
  return parts;
}

/** What is counted together plays one role: a single option that looks like a heading is an option, too. */
function asTheirLists(looks: Look[], roles: string[]) {
  const lists = new Map<string, number[][]>();
  for (const [at, { count, isFirst }] of looks.entries()) {
    if (!count || (count.kind !== 'A' && !isFirst)) continue;
    const own = lists.get(count.kind) ?? [];
    lists.set(count.kind, own);
    const last = own.at(-1);
    if (last && count.number === (looks[last.at(-1) ?? 0]?.count?.number ?? 0) + 1) last.push(at);
    else if (count.number === 1 || count.kind !== 'A') own.push([at]);
  }
  const done = [...roles];
  // "（" stands in front of "A".
  const begin = (at: number) => (/^[(（【[]$/.test(looks[at - 1]?.text ?? '') ? at - 1 : at);
  for (const list of [...lists.values()].flat()) {
    // Several entries of a key may have been taken for one.
    const usual = ['Q', 'O', 'K'].find(
      (role) => 2 * list.filter((at) => roles[begin(at)]?.replace('k', 'K') === role).length >= list.length,
    );
    for (const at of usual && list.length > (usual === 'Q' ? 1 : 2) ? list : []) {
      const from = begin(at);
      if (roles[from] === usual || !usual) continue;
      const old = (roles[at] ?? '').toLowerCase();
      done[from] = usual;
      if (from < at) done[at] = usual.toLowerCase();
      for (let next = at + 1; roles[next] === old; next++) done[next] = usual.toLowerCase();
    }
  }
  // Options begin with the first.
  let isBegun = false;
  for (const [at, { count }] of looks.entries()) {
    const role = done[at] ?? '';
    if (/[QT]/.test(role)) isBegun = false;
    if (role === 'O' && !isBegun && count?.kind === 'A' && count.number > 1 && !looks[at]?.isFirst)
      done[at] = (done[at - 1] ?? 'x').toLowerCase();
    else if (role === 'O') isBegun = true;
  }
  return done;
}

const withoutPages = (text: string) =>
  text
    .split('\n')
    .filter((line) => !isPageNumber(line))
    .join('\n');

/**
 * The parts of a paper, as whoever has seen many of them may take them: at first sight, and once more when it is clear how
 * this one is printed.
 */
export function partsIn(text: string): Part[][] {
  const pieces = piecesOf(withoutPages(withoutTables(alike(text))));
  const looks = looksOf(pieces);
  return LEANINGS.map((leaning) => partsOf(pieces, asTheirLists(looks, rolesIn(looks, PAPERS, leaning))));
}
/** Answers are overlooked more easily than anything else. */
const LEANINGS: Record<string, number>[] = [{}, { A: 30 }];
