import { rolesIn } from '../../../learnt/roles';
import { inOneColumn, inOwnLines, withoutPages } from '../columns';
import { alike, withoutTables } from '../lines';
import { LETTERS } from '../marks';
import { looksOf, ROLES } from './looks';
import { type Piece, piecesOf } from './pieces';

/** A stretch of a paper that plays one role; a small letter where it goes on with something earlier. */
export type Part = Pick<Piece, 'text' | 'isFirst' | 'isApart'> & { role: string };

export const PAPERS = {
  roles: ROLES,
  // Answers and ticks stand within the words of a question or an option.
  within: ['Aq', 'Ao', 'Rq', 'Ro'],
  file: 'server/making/paper/learnt/learnt.txt',
};

const LETTERED = /^[(（【[]?([A-O])[\s.．、:：)）】\]]/;
const placeOf = (text = '') => LETTERS.indexOf(LETTERED.exec(text)?.[1] ?? '-');
/** "D. …" begins an option behind "C. …", whatever it was taken for. */
const isNextOption = (text: string, parts: Part[]) =>
  placeOf(text) > 0 && placeOf(text) === placeOf(parts.findLast(({ role }) => role === 'O')?.text) + 1;

export function partsOf(pieces: Piece[], roles: string[]): Part[] {
  const parts: Part[] = [];
  for (const [at, { text, isFirst, isApart }] of pieces.entries()) {
    const role = roles[at] === 'o' && isNextOption(text, parts) ? 'O' : (roles[at] ?? '');
    const last = parts.at(-1);
    if (last && role === last.role.toLowerCase()) last.text += (isFirst ? '\n' : '') + text;
    else parts.push({ role, text, isFirst, isApart });
  }
  return parts;
}

/** The parts of a paper, as whoever has seen many may take them: answers are overlooked more easily than anything else. */
export function partsIn(text: string): Part[][] {
  const pieces = piecesOf(withoutPages(inOneColumn(inOwnLines(withoutTables(alike(text))))));
  const looks = looksOf(pieces);
  return [0, 30].map((more) => partsOf(pieces, rolesIn(looks, PAPERS, { A: more })));
}
