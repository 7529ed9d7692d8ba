import { rolesIn } from '../../../learnt/roles';
import { inOneColumn, inOwnLines, withoutPages } from '../columns';
import { alike, withoutTables } from '../lines';
import { labelsIn, SIGN, together } from '../marks';
import { withOrdered } from '../order';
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

const ANSWERED = /^\s*[(（【[]\s*([A-O])[A-O]*\s*[)）】\]]\s*$/;
/** "b" below "d. …" counts no further option, and names one above, as do "c 注意和COUNT区分" and "（BC）" behind it. */
function namesOption(text: string, option: string) {
  const [, letter = '', words] = /^\s*([A-Oa-h])(?:\s+(\S)|\s*$)/.exec(text.replace(ANSWERED, '$1')) ?? [];
  const [, last = '', stop = ''] =
    /^\s*[(（]?([A-Oa-h])([\s.．、:：)）]|(?=\p{Script=Han}))/u.exec(option) ?? [];
  return !!letter && letter <= last && (!words || (!!stop.trim() && !/a/i.test(letter)));
}

/** "1.96×5=9.8" counts no question, and goes on with what is worked out. */
const SUM = /^\s*\d+\.\d+\s*[×÷+*/=-]/;

/** "材料：…", "【背景资料】", "阅读材料，回答问题。" */
const TO_READ =
  /^[\s>*]*(?:[【[(（]?(?:背景)?(?:案例|材料|资料|情[境景]|背景)\s*[一二三四\d]?(?:[：:】\])）]|\s)|阅读.{0,20}(?:材料|资料|短文|案例))/;
/** "### 材料分析题" */
const OF_KIND = /^\s*#+\s*\p{Script=Han}{1,8}题\s*$/u;

/** No text is longer. */
const LONGEST_TEXT = 200;
/** What begins as a text does, or stands below a heading, answers nothing above it: the next questions are about it. */
function isToRead(pieces: Piece[], roles: string[], at: number, last?: Part) {
  const [role = '', ...ahead] = roles.slice(at, at + LONGEST_TEXT);
  const { text } = pieces[at] as Piece;
  const begins = TO_READ.test(pieces.slice(at, at + 4).reduce((line, one) => line + one.text, ''));
  const mayBe = begins || last?.role === 'T' ? /[AEXaexqo]/ : last?.role === 'H' ? /[AE]/ : /-/;
  // Below "材料：…" another question begins at once, or this is one itself.
  const isAbout = begins && role === 'Q' && ahead.find((one) => /[A-Z]/.test(one)) === 'Q';
  const isNext = ahead.find((one) => /[QOHK]/.test(one)) === 'Q';
  return (mayBe.test(role) || isAbout) && isNext && !labelsIn(text).length && !SIGN.test(text);
}

function partsOf(pieces: Piece[], roles: string[]): Part[] {
  const parts: Part[] = [];
  let isRead = false;
  for (const [at, { text, isFirst, isApart }] of pieces.entries()) {
    const last = parts.at(-1);
    let role = roles[at] ?? '';
    const signs = together(text);
    const mayName = isFirst ? /[OQX]/.test(role) : /[OR]/i.test(role) && ANSWERED.test(signs);
    if (last?.role === 'O' && mayName && namesOption(signs, last.text)) role = 'A';
    // What stands behind an answer goes on with no option.
    else if (role === 'o' && last?.role === 'A') role = 'E';
    else if (role === 'Q' && OF_KIND.test(text)) role = 'H';
    else if (last && /[AE]/.test(last.role) && SUM.test(text)) role = last.role.toLowerCase();
    if (isFirst) isRead = isToRead(pieces, roles, at, last);
    // "5. 材料分析题" asks only below its text.
    if (isRead) role = last?.role === 'Q' && !/[?？。]\s*$/.test(last.text) ? 'q' : isFirst ? 'T' : 't';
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
