import type { Fact } from './study/fact';
import { isPerson } from './study/people';
import { NUMBER, type Term } from './study/terms';

function questionWord(term: Term, before: string) {
  const { text, tag } = term;
  if (isPerson(term) || /[人者]$/.test(text)) return '谁';
  if (tag !== NUMBER) return tag === 'ns' && /[在到于从往向至离]$/.test(before) ? '哪里' : '什么';
  const unit = text.replace(/^(?:公元前)?[\d.,一二三四五六七八九十百千]+\s?/, '');
  if (unit === '%') return '百分之几';
  if (unit === '世纪') return '哪个世纪';
  return unit.startsWith('年') && /^\D*\d{3}/.test(text) ? '哪一年' : `多少${unit}`;
}

/** Asks for a term in its own place, as one says it: "谁废除九品中正制？" */
export function asQuestion({ text }: Fact, term: Term) {
  const [before, after] = [text.slice(0, term.at), text.slice(term.at + term.text.length)];
  // "为什么" would ask for a reason.
  if (before.endsWith('为')) return `${before}＿＿＿＿${after}`;
  return (before.replace(/[“《]$/, '') + questionWord(term, before) + after.replace(/^[”》]/, '')).replace(
    /[。.！]?$/,
    '？',
  );
}
