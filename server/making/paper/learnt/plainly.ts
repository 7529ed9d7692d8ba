import { LETTERS, labelsIn, letterOf, markOf } from '../marks';
import { type Part, partsIn } from './parts';

const OPTION =
  /^[\s*>○◯●□☐•·▪-]*(?:选项\s*|\[ ?\]\s*)?(√|\[[xX√]\])?\s*[*\u2060]*(?:[(（【[]?\s*((?:[A-Oa-o](?![A-Za-z])|[①-⑧甲乙丙丁戊]|[1-8](?!\d)))\s*[)）】\]]?\s*[.．、:：]?)?\s*/;
/** What stands behind "答案：" or "【解析】", also in brackets, if that begins the text. */
function bare(text: string) {
  const words = text.trim().replace(/^(?:[→⇒➜▶]|👉)+\s*/u, '');
  const [label] = labelsIn(words);
  if (!label || /[\p{L}\p{N}]/u.test(words.slice(0, label.from))) return words;
  return words.slice(label.to).replace(/^[(（]/.test(words) ? /[)）]$/ : /$/, '');
}

/** "B", "A、C", "√" */
const SIGN = /^[^\p{L}\d√×]*(?:[A-O](?:[\s、,，]*[A-O])*|[√×对错])[^\p{L}\d]*$/u;
/** "**北京**", "__北京__" */
const unstressed = (text: string) => text.replace(/\*\*|(?<!_)__(?=[^_\s])|(?<=[^_\s])__(?!_)/g, '');

/** "BAD" or "ABCE  ABE" below several questions answers each of them; "ABD" may be the answer to the last. */
function eachOf(words: string, count: number) {
  const isMixed = [...words].some((letter, at) => letter <= (words[at - 1] ?? ''));
  const told = /^[A-H]+$/.test(words) && isMixed ? [...words] : words.split(/[\s,，;；]+/);
  return count > 1 && told.length === count && told.every((one) => SIGN.test(one)) ? told : [];
}

/** "→" and "👉" point to an answer that stood behind them. */
const POINTERS = /[^\S\n]*(?:[→⇒➜▶]|👉)+[^\S\n]*$/gmu;
/**
 * A paper as most are printed, without what belongs to no question: each option on a line with its letter, and answers with
 * a name, below the options. However it was printed, it is then read like any other.
 */
export function plainly(text: string) {
  const parts = partsIn(text);
  const isCounted = parts.some(({ role, text }) => role === 'Q' && markOf(text.trim())?.number);
  // What nothing names answers a question only where it answers most of them, and no key does.
  const isBare = ({ role, text }: Part) => role === 'A' && !SIGN.test(text) && !labelsIn(text).length;
  const areBare =
    !parts.some(({ role }) => role === 'K') &&
    2 * parts.filter(isBare).length >= parts.filter(({ role }) => role === 'Q').length;
  const lines: string[] = [];
  let [letter, number, isKey] = [0, 0, false];
  /** Answers that stand within the words of a question. */
  const within: string[] = [];
  /** Where the questions begin that nothing has answered yet. */
  let open: number[] = [];
  const goOn = (text: string) => lines.push(`${lines.pop() ?? ''}${text}`);
  for (const [at, { role, text, isFirst }] of parts.entries()) {
    const words = text.trim();
    const next = parts.slice(at + 1);
    const isWithin =
      role === 'A' && !isFirst && !labelsIn(text).length && /[Qq]/.test(parts[at - 1]?.role ?? '');
    // "（不止一个）" above options answers nothing.
    const isHint = isWithin && !SIGN.test(words) && next.find((one) => !/[qAR]/.test(one.role))?.role === 'O';
    if (!/[OqRX]/.test(role) && !isWithin && within.length)
      lines.push(`答案：${within.splice(0).join('；')}`);
    if (role !== 'O' && role !== 'R') letter = 0;
    // "👉"
    if (role === 'O' && /^[\s\p{So}]*$/u.test(text)) continue;
    if (role === 'O') {
      const [sign = '', tick, own] = OPTION.exec(text) ?? [];
      if (own) letter = LETTERS.indexOf(letterOf(own));
      lines.push(`${LETTERS[letter++]}. ${unstressed(text.slice(sign.length)).trim()}${tick ? ' √' : ''}`);
    } else if (isHint) goOn(text);
    else if (isBare(parts[at] as Part) && !areBare) goOn(isFirst ? `\n${text}` : text);
    else if (isWithin) {
      within.push(unstressed(words).replace(/^[（(]|[）)]$/g, ''));
      if (next[0]?.role === 'q' && !/[(（【[_]\s*$/.test(lines.at(-1) ?? '')) goOn('____');
    } else if (role === 'R') goOn(` ${words}`);
    else if (role === 'q') goOn(text);
    else if (role === 'A' && isKey) goOn(` ${words}`);
    else if (role === 'A') {
      const answer = unstressed(bare(text));
      const each = eachOf(answer, open.length);
      if (!each.length) lines.push(`答案：${answer}`);
      for (const [place, one] of [...each.entries()].reverse())
        lines.splice(open[place + 1] ?? lines.length, 0, `答案：${one}`);
      open = [];
    } else if (role === 'E') lines.push(`解析：${bare(text)}`);
    else if (role === 'K') lines.push(...(isKey ? [] : ['', '参考答案']), words);
    else if (role !== 'X') {
      if (role === 'H') open = [];
      if (role === 'Q') open.push(lines.length);
      lines.push('', `${role === 'Q' && !isCounted ? `${++number}. ` : ''}${unstressed(words)}`);
    }
    // A key has headings and reasons, too.
    const isTitle = role === 'H' && /答案|解答|正解|key|answer/i.test(text);
    if (!/[XHEA]/i.test(role) || isTitle) isKey = isTitle || /k/i.test(role);
  }
  if (within.length) lines.push(`答案：${within.join('；')}`);
  return lines.join('\n').replace(POINTERS, '');
}
