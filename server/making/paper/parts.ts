import type { Part } from './learnt/parts';
import { gapsIn, labelsIn, markOf, told, wordsOf } from './marks';

/** A part with the answers that stand within its words. */
export type Read = Part & { within: string[] };

/** "我的答案：A", which may be wrong */
export const isChosen = ({ text }: Part) => labelsIn(text)[0]?.field === 'chosen';
const ONLY_SIGNS = /^[A-H]{1,6}$/;
/** "（一）阅读下面这首唐诗，完成1～2题。", "【背景资料】" */
const TO_READ =
  /^[^\p{L}\n]*(?:[一二三四五六七八九十]\P{L}*)?(?:阅读|背景|材料|案例|资料)|(?:完成|回答).{0,12}题/mu;

/** What a part surely is beside others, whatever it was taken for. */
function roleOf(part: Part, last?: Part, next?: Part) {
  const { role, text } = part;
  // "你的答案 A　回答正确"
  if (role === 'X' && isChosen(part) && /回答正确/.test(text)) return 'A';
  if (last?.role === 'X' && isChosen(last) && !told(last.text) && !/[HQOA]/.test(role)) return 'X';
  // What is told right before questions is what they ask about.
  if (role === 'N' && next && /[HQ]/.test(next.role) && TO_READ.test(text)) return 'T';
  // "ACD" below the options
  if (/[HXNK]/.test(role) && /o/i.test(last?.role ?? '') && ONLY_SIGNS.test(told(text))) return 'A';
  // Behind "答案：" alone stands an answer, unless a key or the next question begins there.
  const isNamed = last?.role === 'A' && !told(last.text) && next?.role !== 'K';
  return isNamed && (/[KXN]/.test(role) || (role === 'Q' && !markOf(wordsOf(text)))) ? 'A' : role;
}

/** "电压是__220__伏", but neither "由__和__组成" nor "He __31__ it" */
const FILLED = /(?<!_)__(?![\s，。；、和与及])([^_\n]{1,40})__(?!_)/g;
/** Adds words to a question, and what is written into their gaps to its answers. */
function addWords(own: Read, text: string) {
  if (gapsIn(text).length) own.text += text;
  else
    own.text += text.replace(FILLED, (_, answer: string) => {
      own.within.push(answer);
      return '____';
    });
}

/** The parts of a paper, where an answer within the words of a question leaves a gap: "最长的河是（长江）。" */
export function withGaps(found: Part[]) {
  const parts: Read[] = [];
  for (const [at, read] of found.entries()) {
    const last = parts.at(-1);
    const next = found[at + 1];
    const part = { ...read, role: roleOf(read, last, next) };
    const own = parts.findLast(({ role }) => !/[AR]/.test(role));
    const goesOn = last && own?.role.toLowerCase() === part.role;
    // On lines of its own, and behind "答案：", an answer goes on, and its second point may look like a key.
    const isPoint = part.role === 'K' && next?.role !== 'K';
    if (last?.role === 'A' && (isPoint || (goesOn && (last.isFirst || !told(last.text)))))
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
      const begun: Read = { ...part, text: '', within: [] };
      parts.push(begun);
      if (part.role === 'Q') addWords(begun, part.text);
      else begun.text = part.text;
    }
  }
  return parts;
}
