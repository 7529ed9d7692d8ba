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

const LETTERED = /^\s*([(（【[]?)([A-Oa-h1-8])([\s.．、:：)）】\]])/;
/** How it is counted, and to which place. */
function countOf(text = '') {
  const [, open = '', sign = '', close = ''] = LETTERED.exec(text) ?? [];
  return { way: `${open}${/\d/.test(sign)}${close}`, place: sign ? LETTERS.indexOf(letterOf(sign)) : -1 };
}
/** "D. …" begins an option behind "C. …", whatever it was taken for, and "3 …" behind "2 …" unless questions are counted so. */
function isNextOption(text: string, option?: Part, question?: Part) {
  const [own, last] = [countOf(text), countOf(option?.text)];
  const isNext = own.place > 0 && own.place === last.place + 1 && own.way === last.way;
  return isNext && countOf(question?.text).way !== own.way;
}

/** "b" and "c 注意和COUNT区分" below "d. …" count no further option, and name one above. */
function namesOption(text: string, role: string, option?: Part) {
  const [own, last] = [countOf(`${text.trim()} `), countOf(option?.text)];
  const isAlone = /^\s*[A-Oa-h]\s*$/.test(text);
  return (
    own.place >= 0 &&
    own.place <= last.place &&
    (isAlone || (role === 'O' && own.place > 0 && own.way !== last.way))
  );
}

/** "2. …" right below "1. …" is no answer to that, nor is "第2题…" anything but the next question. */
function isNextQuestion(text: string, question?: Part, last?: Part) {
  const [own, before] = [markOf(text.trim()), markOf(question?.text.trim() ?? '')];
  const isNext = !!own && own.shape === before?.shape && own.number === before.number + 1;
  return isNext && (question === last || own.shape.startsWith('第'));
}

/** "1.96×5=9.8" counts no question, and goes on with what is worked out. */
const SUM = /^\s*\d+\.\d+\s*[×÷+*/=-]/;

export function partsOf(pieces: Piece[], roles: string[]): Part[] {
  const parts: Part[] = [];
  let [question, option]: (Part | undefined)[] = [];
  for (const [at, { text, isFirst, isApart }] of pieces.entries()) {
    const found = roles[at] ?? '';
    const last = parts.at(-1);
    const role: string =
      (isFirst && last?.role === 'O' && /[OQX]/.test(found) && namesOption(text, found, last) && 'A') ||
      // What stands behind an answer in a line of its own goes on with no option.
      (!isFirst && found === 'o' && last?.role === 'A' && last.isFirst && 'E') ||
      (last && /[AE]/.test(last.role) && SUM.test(text) && last.role.toLowerCase()) ||
      (isFirst && /[oQq]/.test(found) && isNextOption(text, option, question) && 'O') ||
      (isFirst && /[xae]/i.test(found) && isNextQuestion(text, question, last) && 'Q') ||
      found;
    if (last && role === last.role.toLowerCase()) {
      last.text += (isFirst ? '\n' : '') + text;
      continue;
    }
    const part = { role, text, isFirst, isApart };
    parts.push(part);
    if (role === 'Q') question = part;
    if (role === 'O') option = part;
  }
  return parts;
}

/** The parts of a paper, as whoever has seen many may take them: answers are overlooked more easily than anything else. */
export function partsIn(text: string): Part[][] {
  const pieces = piecesOf(withoutPages(inOneColumn(inOwnLines(withoutTables(alike(text))))));
  const looks = looksOf(pieces);
  return [0, 30].map((more) => partsOf(pieces, rolesIn(looks, PAPERS, { A: more })));
}
