/**
 * Learns from the marked papers in `samples/` how papers are printed: `npm run learn` writes `learnt.txt`.
 *
 * A sample is a paper as somebody has it, with a mark wherever something else begins:
 *
 *   ‹H› a heading         ‹T› a text, or words, that the next questions are about   ‹Q› a question
 *   ‹O› an option         ‹A› the answer to this question                           ‹q› its words go on after that
 *   ‹R› a sign that the option in front of it is right                              ‹E› the reasons for an answer
 *   ‹K› an entry of a key that stands apart                                         ‹X› nothing of this
 */
import { join } from 'node:path';
import { markedIn, marksIn, rolesMarked, type Sample, writeLikely } from '../../../learnt/learn';
import { alike } from '../lines';
import { KINDS, kindLooksOf, linesAlike } from './kinds';
import { looksOf } from './looks';
import { PAPERS } from './parts';
import { piecesOf } from './pieces';

/** "‹Q›（‹A›C‹q›）1．": what stands in front of a number is one with it. */
const FRONT =
  /^(\s*‹Q›\s*[(（【[]\s*)‹A›(\s*[A-O√×对错]+\s*)(?:‹q›)?(\s*[)）】\]]\s*)(?:‹[qQ]›)?(?=\s*\d{1,3}[.．、])/gm;

function sampleOf(sample: string) {
  const marked = sample.replace(FRONT, '$1$2$3');
  const written = marksIn(marked);
  const text = alike(written.text);
  // Where a mark stands once signs that say the same are written alike.
  const placeOf = (from: number) => {
    const before = alike(written.text.slice(0, from));
    const place = text.startsWith(before)
      ? before.length
      : text.length - alike(written.text.slice(from)).length;
    return place + (/\S/.exec(text.slice(place))?.index ?? 0);
  };
  const marks = written.marks.map(({ from, mark }) => ({ from: placeOf(from), mark }));
  const pieces = piecesOf(text);
  return { text, pieces, roles: rolesMarked(pieces, marks), looks: looksOf(pieces) };
}

const papers = () => markedIn(join(import.meta.dirname, 'samples'));
export const samples = () => papers().map(sampleOf);

type Kept = { kind: string; text: string };
/** So many lines of a text that nobody copies whole. */
const [SHORTEST, LONGEST] = [5, 16];
function partOf({ kind, text }: Kept, place: number): Kept {
  const lines = text.split('\n');
  const from = (7 * place) % Math.max(1, lines.length - SHORTEST);
  const size = SHORTEST + (place % (LONGEST - SHORTEST));
  return { kind, text: lines.slice(from, from + size).join('\n') };
}
function kindSampleOf(some: Kept[]): Sample {
  const text = some.map((one) => one.text).join('\n\n');
  const pieces = piecesOf(text);
  const first = some[0]?.text.length ?? 0;
  return {
    roles: pieces.map(({ from }) => (some[from < first ? 0 : some.length - 1] as Kept).kind),
    looks: kindLooksOf(text, pieces),
  };
}
/** Papers and notes, whole and in part, and one behind the other. */
function kindSamples() {
  const read = (marked: string, kind: (marks: string[]) => string): Kept => {
    const { text, marks } = marksIn(marked);
    return { kind: kind(marks.map(({ mark }) => mark)), text: linesAlike(text).trim() };
  };
  const all = [
    ...papers().map((one) =>
      read(one, (marks) => (marks.filter((mark) => /[QK]/.test(mark)).length > 1 ? 'P' : 'N')),
    ),
    ...markedIn(join(import.meta.dirname, '../../study/learnt/samples')).map((one) => read(one, () => 'N')),
  ];
  const [asking, telling] = ['P', 'N'].map((kind) => all.filter((one) => one.kind === kind)) as [
    Kept[],
    Kept[],
  ];
  const beside = asking.map((one, place) => {
    const both = [partOf(one, place), partOf(telling[(37 * place) % telling.length] as Kept, place)];
    return place % 2 ? both : both.reverse();
  });
  const alone = [...all, ...all.map(partOf), ...asking.map((one, place) => partOf(one, place + 1))];
  return [...alone.map((one) => [one]), ...beside].map(kindSampleOf);
}

if (process.argv[1]?.endsWith('learn.ts')) {
  writeLikely(kindSamples(), KINDS);
  writeLikely(samples(), PAPERS, 5);
}
