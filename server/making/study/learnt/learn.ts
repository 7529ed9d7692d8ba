/**
 * Learns from the marked notes in `samples/` how people write down what they learn: `npm run learn` writes `learnt.txt`.
 *
 * A sample is a text as somebody has it, with a mark wherever something else begins:
 *
 *   ‹N› a name of which something is told, a heading or a question: what stands on the front of a card
 *   ‹F› what is told of it, with the words that link both         ‹X› nothing that anybody learns
 *   ‹D› the same where it stands before its name
 *
 * Tables between bars need no marks.
 */
import { join } from 'node:path';
import { markedIn, marksIn, rolesMarked, writeLikely } from '../../../learnt/learn';
import { allOf, type Line, linesOf } from '../lines';
import { rowsSaid } from '../rows';
import { looksOf, piecesOf } from './looks';
import { NOTES } from './stretches';

const compact = (text: string) => text.replace(/[^\p{L}\p{N}]+/gu, '');

function sampleOf(marked: string) {
  const { text, marks } = marksIn(marked);
  const whole = compact(text);
  const places = marks.map(({ from, mark }) => ({ mark, from: compact(text.slice(0, from)).length }));
  let reached = 0;
  // Where a line stands among the words of the whole text, whose lists and tables were written anew.
  const begins = new Map<Line, number>();
  const lines = allOf(linesOf(rowsSaid(text))).filter((line) => {
    const words = compact(line.text);
    const begin = line.row ? -1 : whole.indexOf(words, reached);
    begins.set(line, begin);
    if (begin >= 0) reached = begin + words.length;
    return begin >= 0;
  });
  const pieces = piecesOf(lines);
  const at = pieces.map(({ line, from, to }) => {
    const [start, end] = [from, to].map((place) => compact(line.text.slice(0, place)).length);
    const begin = begins.get(line) ?? 0;
    return { from: begin + (start ?? 0), to: begin + (end ?? 0) };
  });
  // What goes on in a new line begins there anew.
  const roles = rolesMarked(at, places).map((role, at) =>
    pieces[at]?.line === pieces[at - 1]?.line ? role : role.toUpperCase(),
  );
  return { pieces, looks: looksOf(pieces), roles };
}

/** "- 青苗法：借钱给农民", marked */
const SHORT = /^\s*(?:[-*•]\s+|\d{1,2}[.、]\s*)?‹N›([^‹]{1,14}?)([：:=＝→—–\s-]*)‹F›([^‹]{1,18})$/;
const BETWEEN = [' ', '，', '  ', '；', ' / ', '、'];
const LONGEST_ROW = 4;
/** What some write in lines of their own, others write in a row, and mostly without signs: "汽油甲 煤油乙". */
function inRows(marked: string, seed: number) {
  const lines = marked.split('\n');
  const written: string[] = [];
  let size = 0;
  for (const line of lines) {
    const [, name, sign = '', told = ''] = SHORT.exec(line) ?? [];
    const link = seed % 3 === 0 ? sign : /[!-~]$/.test(name ?? '') && /^[!-~]/.test(told) ? ' ' : '';
    const own = name ? `‹N›${name}${link}‹F›${told}` : line;
    const last = name && size % LONGEST_ROW ? written.pop() + (BETWEEN[seed % BETWEEN.length] ?? '') : '';
    written.push(last + own);
    size = name ? size + 1 : 0;
  }
  return written.length < lines.length - 1 ? [written.join('\n')] : [];
}

if (process.argv[1]?.endsWith('study/learnt/learn.ts')) {
  const samples = markedIn(join(import.meta.dirname, 'samples'));
  writeLikely([...samples, ...samples.flatMap(inRows)].map(sampleOf), NOTES, 5);
}
