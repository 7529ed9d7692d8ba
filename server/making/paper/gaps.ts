import type { Part } from './learnt/parts';
import { gapsIn, labelsIn, markOf, told, wordsOf } from './marks';

/** A part with the answers that stand within its words. */
export type Read = Part & { within: string[] };

/** "我的答案：A", which may be wrong */
export const isChosen = ({ text }: Part) => labelsIn(text)[0]?.field === 'chosen';
const ONLY_SIGNS = /^[A-H][A-H\s,，、]{0,9}$/;
/** "问题：" and "【选项】" only say what comes next. */
const LEADS = /^\P{L}*(?:问题|要求|选项)\P{L}*$/u;

/** What a part surely is beside others, whatever it was taken for. */
function roleOf(part: Part, last?: Part, next?: Part) {
  const { role, text } = part;
  // What says nothing yet is no option: the bracket of "C 司汤达 (A)".
  if (role === 'O' && last?.role === 'O' && /^[\s(（]*$/.test(text)) return 'o';
  // "你的答案 A　回答正确"
  if (role === 'X' && isChosen(part) && /回答正确/.test(text)) return 'A';
  // "ACD" below the options
  if (/[HXNK]/.test(role) && /o/i.test(last?.role ?? '') && ONLY_SIGNS.test(told(text))) return 'A';
  // Behind "答案：" alone stands an answer, unless a key or the next question begins there, and none behind "答：（下次讲）".
  const isNamed = last?.role === 'A' && !told(last.text) && !/[(（]/.test(last.text) && next?.role !== 'K';
  return isNamed && (/[KXN]/.test(role) || (role === 'Q' && !markOf(wordsOf(text)))) ? 'A' : role;
}

/** "电压是__220__伏", but neither "由__和__组成" nor "He __31__ it" nor "th__i__n" */
const FILLED = /(?<![_A-Za-z])__(?![\s，。；、和与及])([^_\n]{1,40})__(?![_A-Za-z])/g;
/** Adds words to a question, and what is written into their gaps to its answers. */
function addWords(own: Read, text: string) {
  if (gapsIn(text).length) own.text += text;
  else
    own.text += text.replace(FILLED, (_, answer: string) => {
      own.within.push(answer);
      return '____';
    });
}

/** "（ B ）" and "（**C**）" */
const LETTERED = /(?<=[(（]\s*(?:\*\*\s*)?)([A-H]{1,8})(?=\s*(?:\*\*\s*)?[)）])/;
/** Letters in brackets are answers where half of the questions with options have them, and else words: "腺嘌呤(A)占30%". */
function withLetters(read: Part[]) {
  const isLetter = ({ role, text }: Part, at: number, all: Part[]) =>
    role === 'A' && all[at + 1]?.role === 'q' && ONLY_SIGNS.test(told(text));
  if (!read.some(isLetter)) return read;
  const found = read.flatMap((part, at): Part[] => {
    const isOpen = part.role === 'Q' && read[at + 1]?.role === 'O';
    const [before = '', text, after = ''] = isOpen ? part.text.split(LETTERED) : [];
    const within = (role: string, text: string) => ({ role, text, isFirst: false });
    return text ? [{ ...part, text: before }, within('A', text), within('q', after)] : [part];
  });
  const roles = found.map((part, at) => (isLetter(part, at, found) ? '!' : part.role)).join('');
  const asked = roles.split('Q').slice(1);
  const having = (role: string) => asked.filter((one) => one.includes(role)).length;
  if (2 * having('!') >= having('O')) return found;
  return found.map((part, at) => (isLetter(part, at, found) ? { ...part, role: 'q' } : part));
}

/** The parts of a paper, where an answer within the words of a question leaves a gap: "最长的河是（长江）。" */
export function withGaps(read: Part[]) {
  const found = withLetters(read.filter(({ text }) => !LEADS.test(text)));
  const parts: Read[] = [];
  for (const [at, one] of found.entries()) {
    const last = parts.at(-1);
    const next = found[at + 1];
    const part = { ...one, role: roleOf(one, last, next) };
    const own = parts.findLast(({ role }) => !/[AR]/.test(role));
    const goesOn = last && own?.role.toLowerCase() === part.role;
    // On lines of its own, and behind "答案：", an answer goes on.
    if (last?.role === 'A' && goesOn && (last.isFirst || !told(last.text)))
      last.text += (part.isFirst ? '\n' : '') + part.text;
    else if (goesOn && own) {
      const between = parts.splice(parts.indexOf(own) + 1);
      for (const { role, text } of between) {
        if (role === 'A') own.within.push(told(text).replace(/^_+|_+$/g, ''));
        if (role === 'A' && !/[(（【[_＿]\s*$/.test(own.text)) own.text += '____';
      }
      addWords(own, part.text);
      parts.push(...between.filter(({ role }) => role === 'R'));
    } else {
      const role = part.role === 'o' ? 'O' : part.role;
      const begun: Read = { ...part, role, text: '', within: [] };
      parts.push(begun);
      if (role === 'Q') addWords(begun, part.text);
      else begun.text = part.text;
    }
  }
  return parts;
}
