/**
 * Learns from the marked notes in `samples/` how people write down what they learn: `npm run learn` writes `learnt.txt`,
 * `heads.txt`, which tells headings without marks, `names.txt`, which tells what belongs to the name before it, and
 * `remarks.txt`, which tells what somebody says to themselves. Of that there are more samples in `remarks/`.
 *
 * A sample is a text as somebody has it, with a mark wherever something else begins:
 *
 *   ‹N› a name of which something is told, a heading or a question: what stands on the front of a card
 *   ‹O› the same where only the ‹N› before it says what is meant: "深度" behind "胸外按压"
 *   ‹F› what is told of it, with the words that link both         ‹X› nothing that anybody learns
 *   ‹D› the same where it stands before its name
 *
 * Tables between bars need no marks.
 */
import { join } from 'node:path';
import { markedIn, marksIn, rolesMarked, type Sample, samplesOf, writeLikely } from '../../../learnt/learn';
import { allOf, type Line, linesOf, plainLines } from '../lines';
import { rowsSaid } from '../rows';
import { CELL } from '../told';
import { HEADS, looksOf as looksOfLines } from './heads';
import { looksOf, piecesOf } from './looks';
import { looksOf as looksOfNames, NAMES, namesAmong } from './names';
import { clausesIn, lookOf, REMARKS } from './remarks';
import { NOTES, type Stretch } from './stretches';

const compact = (text: string) => text.replace(/[^\p{L}\p{Nd}]+/gu, '');

/** Where each line stands among the words of a text, whose lists and tables were written anew. */
function placesIn(text: string, lines: string[]) {
  const whole = compact(text);
  let reached = 0;
  return lines.map((line) => {
    const words = line.includes(CELL) ? '' : compact(line);
    const begin = words ? whole.indexOf(words, reached) : -1;
    if (begin >= 0) reached = begin + words.length;
    return begin;
  });
}
const marksAmong = (text: string, marks: { from: number; mark: string }[]) =>
  marks.map(({ from, mark }) => ({ mark, from: compact(text.slice(0, from)).length }));

/** Who writes in haste leaves no empty lines. */
const withoutGaps = (marked: string) => marked.replace(/\n(?:[^\S\n]*\n)+/g, '\n');
/** A line that is a name and nothing else heads what stands below it. */
function headsOf(marked: string) {
  const { text, marks } = marksIn(marked);
  const places = marksAmong(text, marks);
  const lines = plainLines(rowsSaid(text));
  const begins = placesIn(text, lines);
  const looks = looksOfLines(lines);
  const roles = looks.map(({ at }) => {
    const from = begins[at] ?? -1;
    const to = from + compact(lines[at] ?? '').length;
    const own = places.filter((one, place) => one.from < to && (places[place + 1]?.from ?? Infinity) > from);
    const isName =
      from >= 0 && own.some(({ mark }) => mark === 'N') && !own.some(({ mark }) => /[FD]/.test(mark));
    return isName && at < lines.length - 1 ? 'H' : 'T';
  });
  return { looks: looks.map(({ look }) => look), roles };
}

function piecesIn(marked: string) {
  const { text, marks } = marksIn(marked);
  const all = allOf(linesOf(rowsSaid(text)));
  const found = placesIn(
    text,
    all.map((line) => (line.row ? CELL : line.number + line.text)),
  );
  // "‹N›一、主刑": a mark before the number is for the words behind it.
  const behind = new Map<number, number>();
  const begins = new Map<Line, number>();
  for (const [place, line] of all.entries()) {
    const from = found[place] ?? -1;
    if (from < 0) continue;
    const begin = from + compact(line.number).length;
    begins.set(line, begin);
    for (let at = from; at < begin; at++) behind.set(at, begin);
  }
  const pieces = piecesOf([...begins.keys()]);
  const at = pieces.map(({ line, from, to }) => {
    const [start = 0, end = 0] = [from, to].map((place) => compact(line.text.slice(0, place)).length);
    const begin = begins.get(line) ?? 0;
    return { from: begin + start, to: begin + end };
  });
  const places = marksAmong(text, marks).map(({ mark, from }) => ({ mark, from: behind.get(from) ?? from }));
  // What goes on in a new line begins there anew.
  const roles = rolesMarked(at, places).map((role, at) =>
    pieces[at]?.line === pieces[at - 1]?.line ? role : role.toUpperCase(),
  );
  return { pieces, roles };
}
function sampleOf(marked: string) {
  const { pieces, roles } = piecesIn(marked);
  return { looks: looksOf(pieces), roles };
}

/** Whether each name of a text says by itself what is meant. */
function namesOf(marked: string) {
  const { pieces, roles } = piecesIn(marked);
  const read = new Map<Line, Stretch[]>();
  for (const [at, { line, from, to }] of pieces.entries()) {
    const own = read.get(line) ?? [];
    const role = roles[at] ?? '';
    const begun = role === role.toUpperCase() ? { role, from } : (own.pop() ?? { role, from });
    own.push({ ...begun, to, text: line.text.slice(begun.from, to) });
    read.set(line, own);
  }
  const names = namesAmong(read);
  return { looks: looksOfNames(names), roles: names.map(({ own }) => own.role) };
}

/** Of what notes hold, so few are remarks that each sample of them counts as several. */
const WEIGHT = 5;
/** The clauses of a text. What a book tells at length is no remark, though nobody learns it. */
function remarksOf(marked: string): Sample[] {
  const { text, marks } = marksIn(marked.replace(/^\s*\|.*$/gm, ''));
  return marks.flatMap(({ from, mark }, at) => {
    const words = text.slice(from, marks[at + 1]?.from);
    const role = mark === 'X' ? 'X' : 'M';
    return role === 'X' && words.includes('。')
      ? []
      : clausesIn(words).map((clause) => ({ looks: [lookOf(clause.text)], roles: [role] }));
  });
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
  const marked = markedIn(join(import.meta.dirname, 'samples'));
  const samples = marked.map((text) => text.replaceAll('‹O›', '‹N›'));
  // How lines stand below each other tells how their words are meant.
  await writeLikely(samplesOf([...samples, ...samples.map(withoutGaps)], headsOf), HEADS, 4);
  await writeLikely(samplesOf([...samples, ...samples.flatMap(inRows)], sampleOf), NOTES, 5);
  await writeLikely(samplesOf(marked, namesOf), NAMES, 4);
  const remarks = markedIn(join(import.meta.dirname, 'remarks')).flatMap(remarksOf);
  await writeLikely([...marked.flatMap(remarksOf), ...Array(WEIGHT).fill(remarks).flat()], REMARKS, 4);
}
