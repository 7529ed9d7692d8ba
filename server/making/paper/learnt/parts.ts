import { rolesIn } from '../../../learnt/roles';
import { inOneColumn, inOwnLines, withoutPages } from '../columns';
import { alike, withoutTables } from '../lines';
import { LARGE, together } from '../marks';
import { withOrdered } from '../order';
import { looksOf, ROLES } from './looks';
import { type Piece, piecesOf } from './pieces';
import { withTold } from './told';

/** A stretch of a paper that plays one role; a small letter where it goes on with something earlier. */
export type Part = Pick<Piece, 'text' | 'isFirst' | 'isApart'> & { role: string };

export const PAPERS = {
  roles: ROLES,
  // Answers and ticks stand within the words of a question or an option.
  within: ['Aq', 'Ao', 'Rq', 'Ro'],
  file: 'server/making/paper/learnt/learnt.txt',
};

const ANSWERED = /^\s*[(（【[]\s*([A-O])[A-O]*\s*[)）】\]]\s*$/;
/** "b" below "d. …" counts no further option, and names one above, as do "c 注意和COUNT区分" and "（BC）" behind it. */
function namesOption(text: string, option: string) {
  const [, letter = ''] = /^\s*([A-Oa-h])(?:\s|$)/.exec(text.replace(ANSWERED, '$1')) ?? [];
  const [, last = ''] = /^\s*[(（]?([A-Oa-h])[\s.．、:：)）\p{Script=Han}]/u.exec(option) ?? [];
  return !!letter && letter <= last;
}

/** "e. …" after "d. …" */
const LETTER = /^\s*([A-Oa-o])[.．、)）]/;
function countsOn(text: string, parts: Part[]) {
  const [option, own] = [parts.findLast(({ role }) => role === 'O')?.text ?? '', text].map(
    (one) => LETTER.exec(one)?.[1]?.charCodeAt(0) ?? 0,
  );
  return !!option && own === option + 1;
}

function partsOf(pieces: Piece[], found: string[]): Part[] {
  const parts: Part[] = [];
  const roles = withTold(pieces, found);
  for (const [at, { text, isFirst, isApart }] of pieces.entries()) {
    const last = parts.at(-1);
    let role = roles[at] ?? '';
    const signs = together(text);
    const mayName = isFirst ? /[OQX]/.test(role) : /[OR]/i.test(role) && ANSWERED.test(signs);
    if (last?.role === 'O' && mayName && namesOption(signs, last.text)) role = 'A';
    else if (role === 'q' && isFirst && LARGE.test(text)) role = 'H';
    // Behind "Part Two" something else is asked.
    else if (role === 'q' && last?.role === 'H') role = isFirst ? 'Q' : 'h';
    else if (role === 'q' && countsOn(text, parts)) role = 'O';
    // What stands behind an answer goes on with no option.
    else if (role === 'o' && last?.role === 'A') role = 'E';
    if (last && role === last.role.toLowerCase()) last.text += (isFirst ? '\n' : '') + text;
    else parts.push({ role, text: role === 'A' ? signs : text, isFirst, isApart });
  }
  return parts;
}

/** The parts of a paper, as whoever has seen many may take them: answers are overlooked more easily than anything else. */
export function partsIn(text: string): Part[][] {
  const pieces = piecesOf(withoutPages(inOneColumn(inOwnLines(withoutTables(withOrdered(alike(text)))))));
  const looks = looksOf(pieces);
  return [0, 30].map((more) => partsOf(pieces, rolesIn(looks, PAPERS, { A: more })));
}
