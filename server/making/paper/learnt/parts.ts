import { rolesIn } from '../../../learnt/roles';
import { alike, withoutPages } from '../lines';
import { hasSign, isKey, isList } from '../lists';
import { labelsIn, markOf, told } from '../marks';
import { looksOf, ROLES } from './looks';
import { type Piece, piecesOf } from './pieces';

/** A stretch of a paper that plays one role; a small letter where it goes on with something earlier. */
export type Part = Pick<Piece, 'text' | 'isFirst'> & { role: string };

export const PAPERS = {
  roles: ROLES,
  // Answers and ticks stand within the words of a question or an option.
  within: ['Aq', 'Ao', 'Rq', 'Ro'],
  file: 'server/making/paper/learnt/learnt.txt',
};

function partsOf(pieces: Piece[], roles: string[]) {
  const parts: Part[] = [];
  for (const [at, { text, isFirst }] of pieces.entries()) {
    const role = roles[at] ?? '';
    const last = parts.at(-1);
    // "- " belongs to what it stands before.
    const isSame = last?.role === role && !/[\p{L}\p{N}√×]/u.test(last.text);
    if (last && (isSame || role === last.role.toLowerCase())) last.text += (isFirst ? '\n' : '') + text;
    else parts.push({ role, text, isFirst });
  }
  return parts;
}

/** Papers are taken for notes more easily than notes for a paper. */
const DISFAVOURED = { N: -40, n: -16, x: -12 };

/** "答案：1.50；1.00" holds figures and counts nothing. */
function tellsFigures(line: string) {
  const words = told(line);
  const [label] = labelsIn(line);
  return label?.field === 'answer' && words && isList(words) && !hasSign(words) && !markOf(words);
}

/**
 * A line that only counts answers is a key, and so is all of a line of signs where a key has begun. Figures right below a
 * question are none.
 */
function keepKeys(pieces: Piece[], roles: string[]) {
  const begins = [...pieces.keys()].filter((at) => pieces[at]?.isFirst);
  for (const [place, from] of begins.entries()) {
    const to = begins[place + 1];
    const line = pieces.slice(from, to).map(({ text }) => text);
    const own = roles.slice(from, to).join('');
    const isTold = /^H*(?:A+|K+)$/i.test(own);
    const isBelow = /[QO]/i.test(roles[from - 1] ?? '') && !/K/i.test(roles[to ?? roles.length] ?? '');
    if (isBelow && tellsFigures(line.join(''))) {
      roles.splice(from, line.length, 'A', ...line.slice(1).fill('a'));
      continue;
    }
    const isOne = isKey(line.join('')) || (/K/i.test(own) && isList(line.join('')));
    if (isOne && !isTold) roles.splice(from, line.length, 'K', ...line.slice(1).fill('k'));
  }
  return roles;
}

/** The parts of a paper, as whoever has seen many takes them. */
export function partsIn(text: string): Part[] {
  const pieces = piecesOf(withoutPages(alike(text)));
  return partsOf(pieces, keepKeys(pieces, rolesIn(looksOf(pieces), PAPERS, DISFAVOURED)));
}
