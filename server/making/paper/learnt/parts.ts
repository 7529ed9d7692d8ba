import { rolesIn } from '../../../learnt/roles';
import { alike } from '../lines';
import { looksOf, ROLES, secondLooks } from './looks';
import { type Piece, piecesOf } from './pieces';

/** A stretch of a paper that plays one role; a small letter where it goes on with something earlier. */
export type Part = { role: string; text: string; isFirst: boolean };

export const PAPERS = {
  roles: ROLES,
  // Answers and ticks stand within the words of a question or an option.
  within: ['Aq', 'Ao', 'Rq', 'Ro'],
  again: secondLooks,
  file: 'server/making/paper/learnt/learnt.txt',
};

function partsOf(pieces: Piece[], roles: string[]): Part[] {
  const parts: Part[] = [];
  for (const [at, { text, isFirst }] of pieces.entries()) {
    const role = roles[at] ?? '';
    const last = parts.at(-1);
    if (last && role === last.role.toLowerCase()) last.text += (isFirst ? '\n' : '') + text;
    else parts.push({ role, text, isFirst });
  }
  return parts;
}

/**
 * The parts of a paper, as whoever has seen many of them takes them: at first sight, and once more when it is clear how this
 * one is printed.
 */
export function partsIn(text: string): Part[] {
  const pieces = piecesOf(alike(text));
  return partsOf(pieces, rolesIn(looksOf(pieces), PAPERS));
}
