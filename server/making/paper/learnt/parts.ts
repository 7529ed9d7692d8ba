import { rolesIn } from '../../../learnt/roles';
import { inOneColumn, inOwnLines, withoutPages } from '../columns';
import { alike, withoutTables } from '../lines';
import { LETTERS, letterOf, markOf } from '../marks';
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

const LETTERED = /^\s*([(（【[]?)([A-O1-8])([\s.．、:：)）】\]])/;
/** How it is counted, and to which place. */
function countOf(text = '') {
  const [, open = '', sign = '', close = ''] = LETTERED.exec(text) ?? [];
  return { way: `${open}${/\d/.test(sign)}${close}`, place: sign ? LETTERS.indexOf(letterOf(sign)) : -1 };
}
/** "D. …" begins an option behind "C. …", whatever it was taken for, and "3 …" behind "2 …" unless questions are counted so. */
function isNextOption(text: string, parts: Part[]) {
  const option = parts.findLastIndex(({ role }) => role === 'O');
  const [own, last] = [countOf(text), countOf(parts[option]?.text)];
  const question = parts.findLast(({ role }, at) => role === 'Q' && at < option);
  return (
    own.place > 0 &&
    own.place === last.place + 1 &&
    own.way === last.way &&
    countOf(question?.text).way !== own.way
  );
}

/** "2. …" right below "1. …" is no answer to that, nor is "第2题…" anything but the next question. */
function isNextQuestion(text: string, parts: Part[]) {
  const above = parts.findLast(({ role }) => role === 'Q');
  const [mark, last] = [markOf(text.trim()), markOf(above?.text.trim() ?? '')];
  const isNext = !!mark && mark.shape === last?.shape && mark.number === last.number + 1;
  return isNext && (above === parts.at(-1) || mark.shape.startsWith('第'));
}

export function partsOf(pieces: Piece[], roles: string[]): Part[] {
  const parts: Part[] = [];
  for (const [at, { text, isFirst, isApart }] of pieces.entries()) {
    const found = roles[at] ?? '';
    const role =
      (isFirst && /[oQq]/.test(found) && isNextOption(text, parts) && 'O') ||
      (isFirst && /[xae]/i.test(found) && isNextQuestion(text, parts) && 'Q') ||
      found;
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
